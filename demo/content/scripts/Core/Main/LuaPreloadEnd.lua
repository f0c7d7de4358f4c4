-- Runs last: the game itself. A new script is required here, or by one that is.
require 'Login.Login'
