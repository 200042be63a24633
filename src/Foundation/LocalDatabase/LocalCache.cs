using System.Diagnostics.CodeAnalysis;
using Engine.Loop;
using MongoDB.Bson.Serialization;

namespace Foundation;

/// <summary>
/// A collection of records that survives a restart, one database file for each name; caches of one name share it. The
/// record type is a class with public properties or fields.
/// </summary>
public sealed class LocalCache<T> where T : class
{
    readonly string m_collectionName;
    readonly DocumentDb m_db;

    /// <summary>Only the first cache of a name sets the time to live and the limit.</summary>
    /// <inheritdoc cref="DocumentDb(string, TimeSpan?, int?)"/>
    public LocalCache(string collectionName, TimeSpan? timeToLive = null, int? maxDocuments = null)
    {
        m_collectionName = collectionName;
        m_db = LocalDatabaseService.GetOrCreateDatabase(collectionName, timeToLive, maxDocuments);
        // Now rather than at the first write, which may be in the middle of a level.
        BsonClassMap.LookupClassMap(typeof(T));
    }

    public bool Exists(string id) => m_db.Exists(id);

    public bool Any() => m_db.Count > 0;

    /// <exception cref="KeyNotFoundException">There is no readable record of the id.</exception>
    public T Get(string id) =>
        TryGet(id, out var value) ? value : throw new KeyNotFoundException($"Object with id {id} does not exist in the cache.");

    public bool TryGet(string id, [NotNullWhen(true)] out T? value)
    {
        value = m_db.TryGet(id, out Document<T>? document) ? document!.Value : null;
        return value != null;
    }

    /// <summary>The most recently written first, up to the limit, of those that the predicate accepts.</summary>
    public IEnumerable<T> GetLast(int limit, Predicate<T>? predicate = null) =>
        m_db.GetLast<Document<T>>(limit, predicate == null ? null : document => predicate(document.Value))
            .Select(document => document.Value);

    /// <summary>Oldest write first.</summary>
    public IEnumerable<T> GetAll() => m_db.All<Document<T>>().Select(entry => entry.Value.Value);

    /// <summary>True when the id is new. Without an id a new one is generated.</summary>
    /// <param name="log">Logs the write, with the record's text: not for records that hold secrets.</param>
    public bool CreateOrUpdate(string? id, T value, bool log = false)
    {
        id ??= DocumentDb.GenerateId();
        bool isNew = m_db.Put(id, new Document<T> { Id = id, Value = value, LastModified = Time.UtcNow.UtcDateTime });
        if (log) Log.Message($"Upserted document with id {id} in collection {m_collectionName}, document: {value}");
        return isNew;
    }

    public void CreateOrUpdate(IEnumerable<string> ids, IEnumerable<T> values)
    {
        foreach (var (id, value) in ids.Zip(values)) CreateOrUpdate(id, value);
    }

    /// <summary>Replaces each record with the action's result. The action gets null for a missing record.</summary>
    /// <exception cref="InvalidDataException">A record can't be read. It stays as it is.</exception>
    public void Transaction(IEnumerable<string> ids, Func<T?, T> action)
    {
        foreach (string id in ids)
        {
            if (!TryGet(id, out var value) && Exists(id))
                throw new InvalidDataException($"Object with id {id} in {m_collectionName} can't be read and so not be changed.");
            CreateOrUpdate(id, action(value));
        }
    }

    public void Delete(string id) => m_db.Delete(id);

    /// <summary>Returns how many records were deleted.</summary>
    public int DeleteWhere(Predicate<T> predicate) => m_db.DeleteWhere<Document<T>>(document => predicate(document.Value));

    public void Clear() => m_db.Clear();
}
