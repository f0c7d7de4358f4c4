-- The hero meets the gatekeeper: whole, then with a pause and a jump, then skipped; and one of its cuts in the preview.
local Tour = require 'Core.Tour'
local Figures = require 'World.Figures'
local Hero = require 'World.Hero'
local Sound = require 'Core.Sound'
local Story = require 'World.Story'
local Travel = require 'World.Travel'
local common, displays = luaBridge.EngineBridge.CommonBridge, luaBridge.manager.DisplayBridgeManager

local X, Z, GORGE = 59, 64, 1

local function cuts(member) return common.ReflectCallInst('CutScenesSingleton', 'Inst', nil, member) end
local function figures() return common.ReflectCallInst('ObjectSingleton', 'Inst', nil, 'DisplayObjectVxNums') end

local function reach(cut, seconds)
  Tour.waitFor(function() return cuts 'CurrentCutSceneName' == cut and cuts 'CurrentTime' >= seconds end)
end

local function show(what)
  print(what)
  Tour.sleep(0.2)
end

-- Plays the story while `meanwhile` runs, and looks at what is left of it.
local function play(story, meanwhile)
  local ends, before, heading = 0, figures(), displays.GetDirection(Hero.handle)
  Story.play(story, function() ends = ends + 1 end)
  meanwhile()
  Tour.waitFor(function() return ends > 0 end)
  Tour.sleep(0.7)
  local x, z = Hero.place()
  Tour.check(ends == 1 and not luaBridge.manager.CutSceneBridgeManager.IsInCutSceneMode(), 'it has ended once')
  Tour.check(x == X and z == Z and displays.GetDirection(Hero.handle) == heading, 'the hero stands where he stood')
  Tour.check(figures() == before and cuts 'LoadedCutNums' == 0, 'nothing is left of it')
end

local function whole()
  for _, moment in ipairs {{'gate_meet', 0.5, 'the music is muted'}, {'gate_meet', 2.2, 'he is hailed'},
                           {'gate_meet', 3.5, 'they have met'}, {'gate_bless', 0.8, 'the keeper casts'},
                           {'gate_bless', 1.8, 'he is blessed'}, {'gate_bless', 3.6, 'the way is free'}} do
    reach(moment[1], moment[2])
    print(moment[3])
  end
end

local function pauseAndJump()
  reach('gate_meet', 0.6)
  Story.jump()
  reach('gate_bless', 1.8)
  Story.pause()
  local time = cuts 'CurrentTime'
  show('it is paused')
  Tour.sleep(0.6)
  Tour.check(cuts 'IsPaused' and cuts 'CurrentTime' == time, 'its time stands still')
  show('it is still paused')
  Story.resume()
  reach('gate_bless', time + 0.3)
  Story.skip()
end

local function preview()
  Story.preview 'gate_bless'
  for _, seconds in ipairs {0.9, 0.2, 0.9} do
    common.ReflectCall('CutSceneViewer', 'Seek', seconds)
    Tour.sleep(0.8)
    show('this is the preview at ' .. seconds)
  end
  print('close it')
  Tour.sleep(1)
  Tour.check(not Hero.isOnHisWay(), 'the tap wasn\'t his')
end

return function()
  local arrived
  Hero.appear(X, Z)
  Figures.create(Figures.Kind.gatekeeper, 57.4, 67.4, 150)
  Travel.to(Travel.valley, X, Z, function(good) arrived = good end)
  Tour.waitFor(function() return arrived end)
  common.HideFirstLoading(0)
  luaBridge.manager.SceneBridgeManager.SetAreaState(GORGE, false, false, false)  -- it lies under fog, in the cuts too
  Sound.music 'drone'  -- evenly loud, so that it can be measured
  Tour.sleep(1.5)
  show('this is before')

  play(Story.gate, whole)
  show('this is after')
  play(Story.gate, pauseAndJump)
  play(Story.gate, function()
    reach('gate_meet', 1)
    Story.skip()
  end)
  play(Story.gate, Story.skip)
  play({cuts = {'no_such_cut'}}, function() end)
  preview()
  show('this is the end')
  Story.play(Story.gate)
  reach('gate_meet', 2)
  print('the player quits in the middle')
end
