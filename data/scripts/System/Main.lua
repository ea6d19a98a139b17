-- The script host runs this file only if it starts over several frames, and then expects these functions. They are
-- empty, because our scripts take part in a frame through their components.
require "Custom/Common/Common"

function Main() end
function Update() end
function LateUpdate() end
function FixedUpdate() end
