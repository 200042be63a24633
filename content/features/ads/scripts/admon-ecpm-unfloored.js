// To compare with: all slots, and no floors.
var ADMON_ECPM_CONTRACT = 2;
var ADMON_ECPM_VARIANT = "C";

function intrSlots(context) { return context.adUnits.interstitial; }
function rwdSlots(context) { return context.adUnits.rewarded; }
function intrDynFlr() { return -1; }
function rwdDynFlr() { return -1; }
