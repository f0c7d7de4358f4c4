-- Plays cutscenes: chains of the cuts in content/cuts, with the hero in his role and lines of text.
--
--   Story.play(Story.gate, function() ... end)      -- called once: when it is over, was skipped or can't be played
local View = require 'Core.View'
local Hero = require 'World.Hero'
local Sound = require 'Core.Sound'
local tr = require 'Core.Translate'
local bridge, common = luaBridge.manager.CutSceneBridgeManager, luaBridge.EngineBridge.CommonBridge

local Story = {
  -- `lines` are for the views story_line, by their ids in the cuts.
  gate = {
    cuts = {'gate_meet', 'gate_bless'},
    lines = {'[ffd890]Gatekeeper:[-]  Halt, traveller! Nobody passes this gate unblessed.',
             '[ffd890]Gatekeeper:[-]  Go, then, and may this light find you in the dark.'},
  },
  playing = nil,  -- the story
}

local BARS, LINE = 1, 2  -- the UI_IDs of story and story_line
local skip = CallBacks.add(function() Story.skip() end, true)
local nobody = CallBacks.add(function() end, true)
local views = {}  -- the find ids of those that are there

function CharacterMgr.GetMultiPlayerHandles() return {Hero.handle} end
function StoryViewMgr.DestoryUI(findId) views[findId] = false end

-- A story may have `at` and `turn`: its cuts were made round the origin, and play at that place {x, y, z}.
-- False, and `done` isn't called, while another one plays.
function Story.play(story, done)
  if Story.playing then return false end
  Story.playing, views = story, {}
  local started = CallBacks.add(function(cut) print('the story begins with ' .. cut) end)
  local shown = CallBacks.add(function(told)
    local kind, findId, id = unpack(told)
    if views[findId] == false then return end  -- it is gone again
    print(('the story shows the view %d'):format(findId))
    if kind == BARS then View.wrap('story', findId).skip:onClick(skip) end
    if kind == LINE then View.wrap('story_line', findId).line.text = tr(story.lines and story.lines[id] or '') end
  end, true)
  local ended = CallBacks.add(function(cut)
    print('the story ends with ' .. cut)
    CallBacks.remove(started)
    CallBacks.remove(shown)
    Story.playing = nil
    View.noteClosed()
    if done then done() end
  end)
  Sound.bridge.SoundSetGroupVolume(Sound.STORIES, Sound.bridge.SoundGetGroupVolume(Sound.EFFECTS))
  local at = story.at or {0, 0, 0}
  bridge.LoadCutSceneListResource(story.cuts, nobody)  -- so that they are released after the end
  bridge.ActiveCutScenes(story.cuts, started, ended, shown, story.at ~= nil, 0, 0, 0, at[1], at[2], at[3], story.turn or 0)
  return true
end

-- The roles' animations go on, so whoever is on his way runs on the spot.
function Story.pause() bridge.PauseCutScene() end
function Story.resume() bridge.ResumeCutScene() end
-- To the next cut; or to the end.
function Story.jump() bridge.StopCutScene(false) end
function Story.skip() bridge.StopCutScene(true) end

-- For those who write cuts: opens the overlay that shows one at any time.
function Story.preview(cut) common.ReflectCall('CutSceneViewer', 'Open', cut) end

return Story
