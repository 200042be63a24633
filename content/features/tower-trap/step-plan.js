// How many players are left after each step. The lobby thins geometrically, and harder levels take a larger part of the way.
var TOWER_TRAP_LOBBY_SIZE = 100;
var WEIGHTS = { N: 1, H: 1.7, SH: 2.5 };

function calculateTowerTrapSteps(levelTypes, winnerCount) {
  var total = 0;
  for (var i = 0; i < levelTypes.length; i++) total += WEIGHTS[levelTypes[i]];

  var plan = [], passed = 0, before = TOWER_TRAP_LOBBY_SIZE;
  for (var step = 0; step < levelTypes.length; step++) {
    passed += WEIGHTS[levelTypes[step]];
    var curve = Math.round(TOWER_TRAP_LOBBY_SIZE * Math.pow(winnerCount / TOWER_TRAP_LOBBY_SIZE, passed / total));
    var fewest = winnerCount + levelTypes.length - 1 - step;
    before = Math.min(Math.max(curve, fewest), before - 1);
    plan.push(before);
  }
  return plan;
}
