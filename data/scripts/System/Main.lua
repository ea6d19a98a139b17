-- The script host runs this file only if its start is spread over several frames, and then expects these functions.
-- They are empty, because each of our scripts gets its own update calls from its component.
require "Custom/Common/Common"

function Main() end
function Update() end
function LateUpdate() end
function FixedUpdate() end
