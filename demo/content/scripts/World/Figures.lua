-- The numbers by which scripts name figures and what they do.
return {
  -- Rows of tables/displayconfig.csv.
  Kind = {hero = 1, farmer = 2, maid = 3, gatekeeper = 4, bandit = 5, wolf = 6, horse = 7},
  -- Of animevent.json.
  Event = {stand = 1, run = 2, attack = 3, walk = 4, combo = 5, cast = 6, hit = 7, die = 8, wave = 9},
  Tree = {person = 1, animal = 2, rider = 3},
  Bone = {back = 4, leftHand = 5, rightHand = 6, head = 7, saddle = 15},
  -- For ChangeEquipment.
  Part = {body = 17, helmet = 18, hands = 19, legs = 20, shoes = 21, all = 22},
}
