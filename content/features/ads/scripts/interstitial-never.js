// Built in while the ads are stand-ins: no interstitials, so their removal isn't offered either.
var SCRIPT_CONTRACT = 1;

function shouldShowInterstitial() {
  return { show: false, reason: "never" };
}

function interstitialAdsEnabled() {
  return false;
}
