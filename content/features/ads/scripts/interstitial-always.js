// For testers: an interstitial at the end of every level.
var SCRIPT_CONTRACT = 1;

function shouldShowInterstitial() {
  return { show: true };
}
