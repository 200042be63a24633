// To compare with: the same floors for every player. A slot that is refused three times rests.
var ADMON_ECPM_CONTRACT = 2;
var ADMON_ECPM_VARIANT = "D";

var FLOOR_PER_SLOT = 10;
var TRIALS = 3;

function intrSlots(context) { return context.adUnits.interstitial; }
function rwdSlots(context) { return context.adUnits.rewarded; }
function intrDynFlr(context, slot, trial) { return floorOf(slot, trial); }
function rwdDynFlr(context, slot, trial) { return floorOf(slot, trial); }

function floorOf(slot, trial) {
  if (slot === 0) return -1;
  return trial < TRIALS ? FLOOR_PER_SLOT * slot : { keepEmpty: true, retrySec: 300 };
}
