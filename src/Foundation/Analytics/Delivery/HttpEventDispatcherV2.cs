using System.Text.Json;
using Engine.Loop;

namespace Foundation;

/// <summary>
/// Posts events to the collector in batches, oldest first. Each event stays on disk until the collector has accepted it, so that
/// nothing is lost when the network is down or the program ends.
/// </summary>
public sealed class HttpEventDispatcherV2 : EventDispatcher
{
    const int MaxBatchSize = 10;
    const int MaxActiveRequests = 3;

    /// <summary>A batch that isn't full waits this many seconds for another event.</summary>
    const double QuietSeconds = 0.5;

    /// <summary>Limits the disk space used by a player who stays offline for weeks.</summary>
    const int MostEvents = 2000;
    const int RequestTimeout = 15;
    const double MinBackoffSeconds = 2;
    const double MaxBackoffSeconds = 15;

    readonly CollectorSettings m_collector;

    /// <summary>The events that aren't in flight. Main thread only, like all other state.</summary>
    readonly SortedSet<SerializedEvent> m_queueV2 = [];
    double m_lastEventReceiveTime;
    readonly EventFolder m_cache;

    /// <summary>The files of all events that are queued or in flight: they must not be loaded a second time.</summary>
    readonly HashSet<string> m_known = [];
    bool m_isLoading;
    double m_backoffInterval = MinBackoffSeconds;
    double m_backoffTime;

    public HttpEventDispatcherV2(EventSerializer serializer, CollectorSettings collector, string rootFolder) : base(serializer)
    {
        m_collector = collector;
        m_cache = new EventFolder(Path.Combine(rootFolder, "CacheV2"));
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
            m_queueV2.Remove(next);
            events.Add(next);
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

    void Enqueue(SerializedEvent evt)
    {
        if (!m_known.Add(evt.FileName)) return;
        m_queueV2.Add(evt);
        while (m_queueV2.Count > MostEvents) Drop(m_queueV2.Min!);
    }

    void Drop(SerializedEvent evt)
    {
        m_queueV2.Remove(evt);
        m_known.Remove(evt.FileName);
        m_cache.Delete(evt.FileName);
    }

    /// <summary>Queues the events that earlier runs left on disk. The files are read on a worker thread.</summary>
    async Promise LoadQueueFromCache()
    {
        if (m_isLoading) return;
        m_isLoading = true;
        try
        {
            string[] names = [.. m_cache.List().Where(name => !m_known.Contains(name))];
            if (names.Length == 0) return;
            foreach (var evt in await Task.Run(() => ReadEvents(names))) Enqueue(evt);
        }
        catch (Exception exception)
        {
            Log.Exception(new IOException("AnalyticsManager: Failed to load events from cache.", exception));
        }
        finally
        {
            m_isLoading = false;
        }
    }

    List<SerializedEvent> ReadEvents(string[] names)
    {
        var events = new List<SerializedEvent>(names.Length);
        foreach (string name in names)
        {
            try
            {
                var evt = SerializedEvent.FromRecord(m_cache.Read(name));
                if (evt.FileName != name) throw new InvalidDataException($"The file belongs to another event: {evt}");
                events.Add(evt);
            }
            catch (Exception exception)
            {
                Log.Exception(new InvalidDataException("AnalyticsManager: Failed to load event from cache: " + name, exception));
                m_cache.Delete(name);
            }
        }

        return events;
    }

    void Settle(EventBatch batch, RequestResult result)
    {
        if (result.Success && result.ResponseCode == 200)
        {
            Accept(batch, result);
            return;
        }

        // Logged only once, since it repeats constantly while offline.
        if (m_backoffInterval == MinBackoffSeconds) Log.Warning($"AnalyticsManager: Failed to send batch. (v2) {result}");
        PutBack(batch);
        BackOff();
    }

    void Accept(EventBatch batch, RequestResult result)
    {
        if (result.ResponseText.Contains("\"NOK\"", StringComparison.Ordinal))
        {
            Log.Error("AnalyticsManager: Received NOK for some events in batch.\n"
                + $"Response: \"{result.ResponseText}\"\nEvents in batch: \"{batch}\"");
        }

        foreach (var evt in batch.Events)
        {
            m_cache.Delete(evt.FileName);
            m_known.Remove(evt.FileName);
        }

        m_backoffInterval = MinBackoffSeconds;
    }

    void PutBack(EventBatch batch) => m_queueV2.UnionWith(batch.Events);

    /// <summary>Batches that fail together cause only one backoff.</summary>
    void BackOff()
    {
        if (Time.SinceStart < m_backoffTime) return;
        m_backoffTime = Time.SinceStart + m_backoffInterval;
        m_backoffInterval = Math.Min(m_backoffInterval * 2, MaxBackoffSeconds);
    }
}

/// <summary>The events of one request, in their order.</summary>
public readonly record struct EventBatch(IReadOnlyList<SerializedEvent> Events)
{
    /// <summary>An object with an array of events for each event name, in the order in which the names first come up.</summary>
    public byte[] ToJson()
    {
        using var body = new MemoryStream();
        using (var writer = new Utf8JsonWriter(body))
        {
            writer.WriteStartObject();
            foreach (var sameName in Events.GroupBy(static evt => evt.EventName))
            {
                writer.WriteStartArray(sameName.Key);
                foreach (var evt in sameName) writer.WriteRawValue(evt.Content, skipInputValidation: true);
                writer.WriteEndArray();
            }

            writer.WriteEndObject();
        }

        return body.ToArray();
    }

    public override string ToString() =>
        string.Join(", ", Events.Select(static evt => $"{evt.EventName}_{evt.EventId}_{evt.Timestamp}"));
}
