namespace Foundation;

/// <summary>The queue's persistence on disk.</summary>
public sealed partial class HttpEventDispatcherV2
{
    /// <summary>Limits the disk space used by a player who stays offline for weeks.</summary>
    const int MostEvents = 2000;
    const int MostRefusedEvents = 50;

    readonly EventFolder m_cache;
    readonly EventFolder m_refused;

    /// <summary>The files of all events that are queued or in flight: they must not be loaded a second time.</summary>
    readonly HashSet<string> m_known = [];
    bool m_isLoading;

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
                Log.Exception(new InvalidDataException(
                    "AnalyticsManager: Failed to load event from cache: " + name, exception));
                m_cache.Delete(name);
            }
        }

        return events;
    }
}
