// To compare with: the further slots ask for a multiple of what the last ad paid, and take any ad after a refusal.
var ADMON_ECPM_CONTRACT = 2;
var ADMON_ECPM_VARIANT = "E";

var HIGHEST_FLOOR = 1000;

function intrSlots(context) { return context.adUnits.interstitial; }
function rwdSlots(context) { return context.adUnits.rewarded; }
function intrDynFlr(context, slot, trial) { return floorOf(context.interstitial.statsLifetime, slot, trial); }
function rwdDynFlr(context, slot, trial) { return floorOf(context.rewarded.statsLifetime, slot, trial); }

function floorOf(shows, slot, trial) {
  if (slot === 0 || trial > 0 || shows.length === 0) return -1;
  return Math.min(1000 * shows[shows.length - 1].revenue * slot, HIGHEST_FLOOR);
}
