// The first slot of a format takes any ad, so that there always is one. Each further slot asks for more than this player's
// ads have paid lately, comes down a step with each refusal, and rests when nobody offers more than the usual price.
var ADMON_ECPM_CONTRACT = 2;
var ADMON_ECPM_VARIANT = "A";
var ADMON_ECPM_STRICT_ESCALATION = true;

var NO_FLOOR = -1;
var HIGHEST_FLOOR = 1000;
var RECENT_ADS = 5;
var PREMIUM_PER_SLOT = 0.5;
var STEP_DOWN = 0.85;
var REST = { keepEmpty: true, retrySec: 300 };

function intrSlots(context) { return context.adUnits.interstitial; }
function rwdSlots(context) { return context.adUnits.rewarded; }
function intrDynFlr(context, slot, trial) { return floorOf(context.interstitial, slot, trial); }
function rwdDynFlr(context, slot, trial) { return floorOf(context.rewarded, slot, trial); }

function floorOf(format, slot, trial) {
  if (slot === 0) return NO_FLOOR;
  var usual = usualEcpm(format.statsLifetime);
  var floor = usual * (1 + PREMIUM_PER_SLOT * slot) * Math.pow(STEP_DOWN, trial);
  return floor > usual ? Math.min(floor, HIGHEST_FLOOR) : REST;
}

function usualEcpm(shows) {
  var count = Math.min(shows.length, RECENT_ADS);
  var revenue = 0;
  for (var i = shows.length - count; i < shows.length; i++) revenue += shows[i].revenue;
  return count === 0 ? 0 : 1000 * revenue / count;
}
