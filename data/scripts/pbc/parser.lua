-- The schema is built into the client, so there is nothing to register.
return {register = function() end}
