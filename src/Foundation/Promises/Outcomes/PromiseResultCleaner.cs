/*
 * Runs the registered clean-up callbacks from a frame-end hook, which the static constructor
 * installs when the class is first used. Callbacks stay registered for good; a fresh start only
 * resets the timer.
 */
using Engine.Loop;
using Foundation.PlayerLoopCustomization;
using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>Every ten seconds of play, at the end of a frame, drops the outcomes that were never collected.</summary>
static class PromiseResultCleaner
{
    const float CleanIntervalSeconds = 10;

    static readonly List<Action> s_callbacks = [];

    static float s_timer;

    static PromiseResultCleaner()
    {
        PlayerLoopUtility.AddCustomLoopSystem(OnFrameEnd, PlayerLoopInjectPoint.FrameEnd, CustomLoopPriority.High);
        FreshStart.Add(static () => s_timer = 0);
    }

    public static void RegisterCallback(Action clean) => s_callbacks.Add(clean);

    static void OnFrameEnd()
    {
        s_timer += TimeUtility.ClampedDeltaTime;
        // Time is added up frame by frame, so a round comes on the first frame that takes the sum
        // past 10.
        if (s_timer <= CleanIntervalSeconds) return;
        s_timer = 0;
        foreach (var clean in s_callbacks)
        {
            // Caught per callback, so that one failure doesn't keep the rest from running.
            try
            {
                clean();
            }
            catch (Exception exception)
            {
                Log.Exception(new PromiseException("Exception during PromiseResultCleaner callback execution.", exception));
            }
        }
    }
}
