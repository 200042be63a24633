using Foundation.Asynchronous;

namespace Foundation.Audio;

/// <summary>Loading: only music that plays, or is about to, stays loaded, since it takes much memory.</summary>
public sealed partial class MusicService
{
    readonly Dictionary<string, RuntimeClipEntry> m_runtimeEntries = [];
    readonly List<string> m_unloadBuffer = [];

    /// <summary>Waits for the end of the piece that plays once.</summary>
    string? m_playOnceFollowUpName;

    async Promise<RuntimeClipEntry?> LoadAsync(string musicName)
    {
        if (m_runtimeEntries.TryGetValue(musicName, out var loaded)) return loaded;
        if (Entries.Find(e => e.Name == musicName) is not { } entry)
        {
            Log.Exception(new KeyNotFoundException("[MusicService] Music entry not found: " + musicName));
            return null;
        }

        var handle = entry.AudioClipReference.Load();
        var clip = await handle.ToPromise();
        // A piece that isn't decoded yet would begin late, and what follows it would come too early.
        await Promise.WaitUntil(clip, static c => c.IsReady);
        return m_runtimeEntries[musicName] = new RuntimeClipEntry(entry, handle, clip);
    }

    void UnloadUnused()
    {
        foreach (string name in m_runtimeEntries.Keys)
        {
            if (name != CurrentMusicName && name != m_playOnceFollowUpName) m_unloadBuffer.Add(name);
        }

        foreach (string name in m_unloadBuffer)
        {
            if (m_runtimeEntries.Remove(name, out var entry)) entry.OperationHandle.Release();
        }

        m_unloadBuffer.Clear();
    }
}
