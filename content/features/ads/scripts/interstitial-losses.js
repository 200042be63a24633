// For testers: an interstitial after every level that was lost or left, which the built-in script never shows.
var SCRIPT_CONTRACT = 1;

function shouldShowInterstitial(context) {
  return context.failed ? { show: true } : { show: false, reason: "not_failed" };
}
