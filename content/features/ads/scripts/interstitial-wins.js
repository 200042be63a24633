// For testers: an interstitial after every won level, from the first and without pauses.
var SCRIPT_CONTRACT = 1;

function shouldShowInterstitial(context) {
  return context.won ? { show: true } : { show: false, reason: "not_won" };
}
