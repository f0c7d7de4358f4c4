-- Screenshots with the game's sign in a corner.
--
--   Photo.take(view.picture, view.frame, function() ... end)     -- a UITexture, and the UISprite around it
--   Photo.keep()                                                 -- into the phone's gallery
local capture, res = luaBridge.UIBridge.ScreenCaptureBridge, CCore.UI.UIResFacade

local Photo = {}
local WIDTH, HEIGHT, MARGIN, BOTTOM_RIGHT = 202, 81, 24, 4
local sign  -- its find id

-- Loads the sign; a photo does so itself when nobody has.
function Photo.prepare(done)
  if sign then return done() end
  res.LoadByPath(0, CallBacks.add(function(told)
    sign = told[1]
    done()
  end), false, {'watermark'}, true, 0)
end

function Photo.take(picture, frame, done)
  Photo.prepare(function()
    capture.ExecuteCapture({picture.findId, frame.findId}, {picture.id, frame.id}, CallBacks.add(done),
                           {sign}, {sign}, {WIDTH}, {HEIGHT}, {MARGIN}, {MARGIN}, {BOTTOM_RIGHT})
  end)
end

function Photo.keep() capture.SaveFile() end

-- Writes the screen as it is into a file for the phone's share sheet, and tells its path.
function Photo.share(done)
  capture.ExecuteShareScreenCache(CallBacks.add(function()
    capture.ExecuteDestoryShareScreenCache()
    done(CCore.Config.BuildConfig.GetWritePath() .. '/PomexShareTemp.png')
  end))
end

function Photo.forget() capture.DestroyCaptureView() end

return Photo
