// For testers: a game without interstitials, in which their removal isn't offered either.
var SCRIPT_CONTRACT = 1;

function shouldShowInterstitial() {
  return { show: false, reason: "never" };
}

function interstitialAdsEnabled() {
  return false;
}
