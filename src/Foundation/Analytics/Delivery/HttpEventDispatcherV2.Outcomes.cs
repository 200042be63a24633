using Engine.Loop;

namespace Foundation;

/// <summary>Handles the collector's response to a batch.</summary>
public sealed partial class HttpEventDispatcherV2
{
    const int RequestTimeout = 15;
    const double MinBackoffSeconds = 2;
    const double MaxBackoffSeconds = 15;

    double m_backoffInterval = MinBackoffSeconds;
    double m_backoffTime;
    int m_acceptedBatches;

    void Settle(EventBatch batch, RequestResult result)
    {
        if (result.Success && result.ResponseCode == 200) Accept(batch, result);
        else if (IsRefusal(result.ResponseCode)) Refuse(batch, result);
        else
        {
            // Logged only once, since it repeats constantly while offline.
            if (m_backoffInterval == MinBackoffSeconds)
                Log.Warning($"AnalyticsManager: Failed to send batch. (v2) {result}");
            PutBack(batch);
            BackOff();
        }
    }

    /// <summary>Whether the batch may be the cause. Other errors are due to the login, the address or a temporary fault.</summary>
    static bool IsRefusal(long code) => code is >= 400 and < 500 and not (401 or 403 or 404 or 408 or 429);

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

        m_acceptedBatches++;
        m_backoffInterval = MinBackoffSeconds;
    }

    /// <summary>
    /// One bad event must not block the rest of its batch: each is retried alone. One that is refused twice while another was
    /// accepted in between is set aside; otherwise the collector itself may be at fault.
    /// </summary>
    void Refuse(EventBatch batch, RequestResult result)
    {
        if (batch.Events is [{ RefusedAfter: var earlier } doubtful] && !(earlier < m_acceptedBatches))
        {
            doubtful.RefusedAfter = m_acceptedBatches;
            doubtful.IsSentAlone = true;
            PutBack(batch);
            BackOff();
            return;
        }

        if (batch.Events is [var bad])
        {
            Log.Error($"AnalyticsManager: The collector refuses an event, which is set aside. {result} ({batch})");
            m_cache.MoveTo(m_refused, bad.FileName);
            m_refused.Trim(MostRefusedEvents);
            m_known.Remove(bad.FileName);
            return;
        }

        foreach (var evt in batch.Events) evt.IsSentAlone = true;
        PutBack(batch);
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
