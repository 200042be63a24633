// For a game with real ads: interstitials come only after a won level: the 29th and every third from there, and never soon after another ad.
var SCRIPT_CONTRACT = 1;

var FIRST_LEVEL = 29;
var EVERY_LEVELS = 3;
var PAUSE_MS = 4 * 60 * 1000;
var PAUSE_AFTER_VIDEO_MS = 60 * 1000;

function shouldShowInterstitial(context) {
  if (!context.won) return { show: false, reason: "not_won" };
  if (context.level < FIRST_LEVEL) return { show: false, reason: "early_level" };
  if ((context.level - FIRST_LEVEL) % EVERY_LEVELS !== 0) return { show: false, reason: "between_levels" };
  if (wasShownWithin(PAUSE_MS, context.interstitial, context.nowMs)) return { show: false, reason: "too_soon" };
  if (wasShownWithin(PAUSE_AFTER_VIDEO_MS, context.rewarded, context.nowMs)) return { show: false, reason: "after_video" };
  return { show: true };
}

// The lifetime records also hold over a restart.
function wasShownWithin(spanMs, format, nowMs) {
  var shows = format.statsLifetime;
  return shows.length > 0 && nowMs - shows[shows.length - 1].timestampMs < spanMs;
}
