using Engine.Loop;

namespace Foundation;

/// <summary>
/// Posts events to the collector in batches, oldest first. Each event stays on disk until the collector has accepted it, so that
/// nothing is lost when the network is down or the program ends.
/// </summary>
public sealed partial class HttpEventDispatcherV2 : EventDispatcher
{
    const int MaxBatchSize = 10;
    const int MaxActiveRequests = 3;

    /// <summary>A batch that isn't full waits this many seconds for another event.</summary>
    const double QuietSeconds = 0.5;

    readonly CollectorSettings m_collector;

    /// <summary>The events that aren't in flight. Main thread only, like all other state.</summary>
    readonly SortedSet<SerializedEvent> m_queueV2 = [];
    double m_lastEventReceiveTime;

    public HttpEventDispatcherV2(EventSerializer serializer, CollectorSettings collector, string rootFolder) : base(serializer)
    {
        m_collector = collector;
        m_cache = new EventFolder(Path.Combine(rootFolder, "CacheV2"));
        m_refused = new EventFolder(Path.Combine(rootFolder, "Refused"));
        LoadQueueFromCache().Forget();
    }

    /// <summary>Batches whose answer hasn't come yet.</summary>
    internal int ActiveRequests { get; private set; }

    public override void Dispatch(AnalyticsEvent evt)
    {
        m_lastEventReceiveTime = Time.SinceStart;
        var serialized = Serializer.Serialize(evt);
        m_cache.Write(serialized.FileName, serialized.ToRecord());
        Enqueue(serialized);
    }

    public override void OnUpdate()
    {
        if (m_queueV2.Count == 0 || Time.SinceStart < m_backoffTime) return;
        bool isQuiet = Time.SinceStart - m_lastEventReceiveTime >= QuietSeconds;
        if (isQuiet || m_queueV2.Count >= MaxBatchSize) SendBatches();
    }

    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus) LoadQueueFromCache().Forget();
    }

    /// <inheritdoc/>
    public override void Flush() => SendBatches();

    void SendBatches()
    {
        // The events being loaded are older, so they must go first.
        if (m_isLoading) return;
        for (int free = MaxActiveRequests - ActiveRequests; free > 0 && m_queueV2.Count > 0; free--)
            SendBatchAsync(TakeBatch()).Forget();
    }

    EventBatch TakeBatch()
    {
        var events = new List<SerializedEvent>(MaxBatchSize);
        while (events.Count < MaxBatchSize && m_queueV2.Min is { } next)
        {
            if (next.IsSentAlone && events.Count > 0) break;
            m_queueV2.Remove(next);
            events.Add(next);
            if (next.IsSentAlone) break;
        }

        return new EventBatch(events);
    }

    async Promise SendBatchAsync(EventBatch batch)
    {
        ActiveRequests++;
        try
        {
            Log.Message(
                $"AnalyticsManager: Sending batch of {batch.Events.Count} events (v2). Active requests: {ActiveRequests}");
            Settle(batch, await Post(batch));
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("AnalyticsManager: Failed to send batch.", exception));
            PutBack(batch);
            BackOff();
        }
        finally
        {
            ActiveRequests--;
        }
    }

    async Promise<RequestResult> Post(EventBatch batch)
    {
        var request = await WebRequest.PostJson(m_collector.Address, batch.ToJson(), compress: true);
        return await request
            .SetHeader("Firebase-Key", Config.Get("firebase_id_token", TalvenAnalytics.NULL_STR, ConfigFlags.Default))
            .SetHeader("X-Shared-Secret", m_collector.SharedSecret)
            .SetTimeout(RequestTimeout)
            .SendAsync();
    }
}
