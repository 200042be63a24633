// How many players are left after each stage. Everybody who doesn't finish drops out somewhere: most on the first stones, and more
// on hard levels.
var TROUBLE_TRAP_LOBBY_SIZE = 100;
var TROUBLE_TRAP_STAGE_COUNT = 7;
var DANGER = { N: 1, H: 1.6, SH: 2.3 };
var EASING = 0.74;

function calculateTroubleTrapStages(levelTypes, targetWinnerCount) {
  var weights = levelTypes.map(function (type, stage) { return DANGER[type] * Math.pow(EASING, stage); });
  var total = weights.reduce(function (sum, weight) { return sum + weight; }, 0);

  // One drops out at every stage; the weights deal out the rest.
  var rest = TROUBLE_TRAP_LOBBY_SIZE - targetWinnerCount - levelTypes.length, passed = 0;
  return weights.map(function (weight, stage) {
    passed += weight;
    return TROUBLE_TRAP_LOBBY_SIZE - (stage + 1) - Math.round(rest * passed / total);
  });
}
