using Engine.Loop;

namespace Foundation;

/// <summary>Bulk operations, and the removal of expired documents.</summary>
public sealed partial class DocumentDb
{
    /// <summary>The most recently written first, up to the limit, of those that the predicate accepts.</summary>
    public List<T> GetLast<T>(int limit, Predicate<T>? predicate = null)
    {
        var found = new List<T>();
        lock (m_lock)
        {
            PurgeExpiredRecords();
            for (var node = m_records.Last; node != null && found.Count < limit; node = node.Previous)
            {
                if (TryRead(node.Value, out T? document) && (predicate == null || predicate(document!))) found.Add(document!);
            }
        }
        return found;
    }

    /// <summary>All readable documents, oldest write first.</summary>
    public List<KeyValuePair<string, T>> All<T>()
    {
        var all = new List<KeyValuePair<string, T>>();
        lock (m_lock)
        {
            PurgeExpiredRecords();
            foreach (var record in m_records)
            {
                if (TryRead(record, out T? document)) all.Add(new(record.Key, document!));
            }
        }
        return all;
    }

    /// <summary>Returns how many documents were deleted.</summary>
    public int DeleteWhere<T>(Predicate<T> predicate)
    {
        lock (m_lock)
        {
            PurgeExpiredRecords();
            return DeleteRecords(record => TryRead(record, out T? document) && predicate(document!));
        }
    }

    /// <summary>Deletes what has expired and what exceeds the limit.</summary>
    public void Truncate()
    {
        lock (m_lock)
        {
            PurgeExpiredRecords();
            EvictOldest();
        }
    }

    void PurgeExpiredRecords()
    {
        if (m_timeToLive != null) DeleteRecords(IsExpired);
    }

    void EvictOldest()
    {
        if (m_index.Count <= m_maxDocuments) return;
        while (m_index.Count > Math.Max(m_maxDocuments, 0)) Forget(m_records.First!.Value);
        FinishDeleting();
    }

    int DeleteRecords(Predicate<DocumentRecord> isOver)
    {
        // Selected before any is deleted: the predicate may throw.
        var chosen = m_records.Where(record => isOver(record)).ToList();
        foreach (var record in chosen) Forget(record);
        if (chosen.Count > 0) FinishDeleting();
        return chosen.Count;
    }

    bool IsExpired(DocumentRecord record)
    {
        if (m_timeToLive is not { } timeToLive) return false;
        if (record.LastModifiedTicks < 0 || record.LastModifiedTicks > DateTime.MaxValue.Ticks) return true;
        // Compared as an age, which can't overflow.
        return Time.UtcNow.UtcTicks - record.LastModifiedTicks > timeToLive.Ticks;
    }
}
