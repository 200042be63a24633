using System.Collections;
using Engine.Loop;

namespace Foundation;

/// <summary>Writes events as files to a folder, from which the phone's native uploader sends them.</summary>
public sealed class AndroidEventDispatcher(EventSerializer serializer, IEventUploader uploader, string rootFolder)
    : EventDispatcher(serializer)
{
    /// <summary>Seconds between the requests for an upload: close together at the start, then as long as the game runs.</summary>
    static readonly float[] s_firstWaits = [15, 10];
    const float LaterWait = 180;
    const float FlushDelay = 2;

    const float RetrySeconds = 2;
    const int MaxRetries = 10;
    const int MostEvents = 2000;

    readonly EventFolder m_directoryV2 = new(Path.Combine(rootFolder, "DispatchQueueV02"));

    public override void Dispatch(AnalyticsEvent evt)
    {
        var serialized = Serializer.Serialize(evt, includeWrapper: true);
        if (!TrySave(serialized)) SaveLater(serialized).Forget();
    }

    public override void OnAfterSendStartEvents() => Routines.Start(SchedulePeriodicWorkForEver());

    public override void Flush() => Routines.Start(SchedulePeriodicWorkDelayed());

    bool TrySave(SerializedEvent evt) => m_directoryV2.Write(evt.FileName, evt.Content);

    async Promise SaveLater(SerializedEvent evt)
    {
        for (int retries = 0; retries < MaxRetries; retries++)
        {
            await Promise.Wait(RetrySeconds);
            if (TrySave(evt)) return;
        }

        Log.Warning("AnalyticsManager.AndroidEventDispatcher: "
            + $"Failed to save event file: {evt.FileName} after {MaxRetries} tries.");
    }

    IEnumerator SchedulePeriodicWorkForEver()
    {
        SchedulePeriodicWork();
        foreach (float seconds in s_firstWaits)
        {
            yield return Wait.RealSeconds(seconds);
            SchedulePeriodicWork();
        }

        while (true)
        {
            yield return Wait.RealSeconds(LaterWait);
            SchedulePeriodicWork();
        }
    }

    IEnumerator SchedulePeriodicWorkDelayed()
    {
        yield return Wait.RealSeconds(FlushDelay);
        SchedulePeriodicWork();
    }

    void SchedulePeriodicWork()
    {
        try
        {
            m_directoryV2.Trim(MostEvents);
            uploader.ScheduleFromGame();
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "AnalyticsManager.AndroidDispatcher: Failed to call PeriodicWorkUtility.", exception));
        }
    }
}
