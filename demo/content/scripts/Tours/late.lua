-- The game on a client that fetches what it needs when it needs it, from a server that refuses each file at first.
CCore.Config.BuildConfig.isMicroend = true
return require 'Tours.valley'
