-- Only a host that starts over several frames runs this file, and wants these functions. Our scripts take part in a
-- frame through their components, so there is nothing to do in them.
require "Custom/Common/Common"

function Main() end
function Update() end
function LateUpdate() end
function FixedUpdate() end
