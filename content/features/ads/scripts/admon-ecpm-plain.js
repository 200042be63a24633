// To compare with: one slot a format, and no floors.
var ADMON_ECPM_CONTRACT = 2;
var ADMON_ECPM_VARIANT = "B";

function intrSlots(context) { return [context.adUnits.interstitial[0]]; }
function rwdSlots(context) { return [context.adUnits.rewarded[0]]; }
function intrDynFlr() { return -1; }
function rwdDynFlr() { return -1; }
