// To compare with: a floor on a second slot for videos only, which the SDK may not reload by itself.
var ADMON_ECPM_CONTRACT = 2;
var ADMON_ECPM_VARIANT = "F";
var ADMON_ECPM_SDK_CONTROLS = true;
var ADMON_ECPM_SDK_CONTROLS_SCOPE = { interstitial: [], rewarded: [1] };

var FLOOR = 20;

function intrSlots(context) { return [context.adUnits.interstitial[0]]; }
function rwdSlots(context) { return context.adUnits.rewarded.slice(0, 2); }
function intrDynFlr() { return -1; }
function rwdDynFlr(context, slot, trial) { return slot === 0 ? -1 : FLOOR / (1 + trial); }
