namespace Foundation.Promises;

/// <summary>
/// Gathers promises that are started one after another and awaited together later. Await it, or dispose of it to let the
/// promises run on alone.
/// </summary>
public sealed class PreservedPromiseCollection : IDisposable
{
    readonly List<Promise> m_promises = [];

    public static PreservedPromiseCollection Create() => new();

    public void Add(Promise promise)
    {
        promise.Hold();
        m_promises.Add(promise);
    }

    /// <summary>Ends when all have ended. Their failures are logged; they never fail the whole.</summary>
    public async Promise WaitAllAsync()
    {
        for (var i = 0; i < m_promises.Count; i++)
        {
            var promise = m_promises[i];
            m_promises[i] = default;
            try
            {
                await new HeldPromise(promise);
            }
            catch (Exception exception)
            {
                Log.Exception(new PromiseException($"Exception while awaiting preserved promise at index {i}.", exception));
            }
        }
        m_promises.Clear();
    }

    public void Dispose()
    {
        foreach (var promise in m_promises) promise.ReleaseHold();
        m_promises.Clear();
    }
}
