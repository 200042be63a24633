using Engine.Content;

namespace Core.Gameplay;

/// <summary>
/// Picks each level's background and preloads it as soon as the player reaches the level. One that isn't loaded in time is
/// replaced by the fallback, so no level waits for it.
/// </summary>
public sealed class GameplayBackgroundLoaderService : Service<GameplayBackgroundLoaderService>
{

    [Authored] TemplateReference? m_normalBackground;
    [Authored] TemplateReference? m_hardBackground;
    [Authored] TemplateReference? m_superHardBackground;

    /// <summary>Ships with the game, so it is always available.</summary>
    [Authored] TemplateReference? m_fallbackBackground;

    /// <summary>For levels that ask for one by its number.</summary>
    [Authored] List<TemplateReference> m_indexedBackgrounds = [];

    readonly Dictionary<string, bool> m_localByKey = [];

    TemplateReference? m_loadedRef;

    /// <summary>The load of <see cref="m_loadedRef"/>.</summary>
    AssetHandle<SceneObject>? m_handle;

    /// <summary>The previous background's handle; it may still be on the screen.</summary>
    AssetHandle<SceneObject>? m_staleHandle;

    AssetHandle<SceneObject>? m_fallbackHandle;

    /// <summary>A developer's choice of <see cref="m_indexedBackgrounds"/> for all levels; -1 for none.</summary>
    public static int DebugBackgroundIndex { get; set; } = -1;

    public int IndexedBackgroundCount => m_indexedBackgrounds.Count;

    public override void OnCreate()
    {
        base.OnCreate();
        Config.AddListener<int>(PlayerLevel.Key, (_, _) => Recheck());
        Prefetch(m_hardBackground);
        Prefetch(m_superHardBackground);
        foreach (var background in m_indexedBackgrounds) Prefetch(background);
    }

    /// <summary>The template to show now. Blocks for local assets, never for a download.</summary>
    /// <param name="difficulty">Of the arena.</param>
    /// <param name="backgroundIndex">The level's own choice; below 0 the difficulty decides.</param>
    /// <param name="isFallback">The right one isn't there yet: ask again later.</param>
    public SceneObject? GetBackground(LevelDifficulty difficulty, int backgroundIndex, out bool isFallback)
    {
        isFallback = false;
        StartLoad(ReferenceFor(difficulty, backgroundIndex));
        if (m_handle != null)
        {
            if (m_handle.Status == AssetStatus.Failed) ForgetFailed();
            else
            {
                if (IsLocalReference(m_loadedRef)) m_handle.WaitForCompletion();
                if (m_handle.Status == AssetStatus.Succeeded) return m_handle.Result;
            }
        }

        isFallback = true;
        return LoadFallbackBlocking();
    }

    public SceneObject? GetBackground(LevelDifficulty difficulty, out bool isFallback) =>
        GetBackground(difficulty, -1, out isFallback);

    public SceneObject? GetBackground(LevelDifficulty difficulty) => GetBackground(difficulty, -1, out _);

    /// <summary>As <see cref="GetBackground(LevelDifficulty, int, out bool)"/>, but waits frame by frame.</summary>
    public async Promise<SceneObject?> GetBackgroundAsync(LevelDifficulty difficulty, int backgroundIndex)
    {
        StartLoad(ReferenceFor(difficulty, backgroundIndex));
        var handle = m_handle;
        while (handle is { IsValid: true, IsDone: false }) await Promise.Yield();
        return handle is { IsValid: true, Status: AssetStatus.Succeeded } ? handle.Result : LoadFallbackBlocking();
    }

    /// <summary>Releases the previous background once the new one is shown. Its clones are unaffected.</summary>
    public void ReleaseStale()
    {
        m_staleHandle?.Release();
        m_staleHandle = null;
    }

    /// <summary>The arena of a level.</summary>
    public TemplateReference? ReferenceFor(LevelDifficulty difficulty, int backgroundIndex)
    {
        if (DebugBackgroundIndex >= 0) backgroundIndex = DebugBackgroundIndex;
        if (backgroundIndex >= 0 && backgroundIndex < m_indexedBackgrounds.Count && m_indexedBackgrounds[backgroundIndex].IsValid)
            return m_indexedBackgrounds[backgroundIndex];
        return difficulty switch
        {
            LevelDifficulty.SuperHard => m_superHardBackground,
            LevelDifficulty.Hard => m_hardBackground,
            _ => m_normalBackground,
        };
    }

    void StartLoad(TemplateReference? reference)
    {
        if (ReferenceEquals(reference, m_loadedRef)) return;
        ReleaseStale();
        (m_staleHandle, m_handle, m_loadedRef) = (m_handle, null, null);
        if (reference is not { IsValid: true }) return;
        m_loadedRef = reference;
        m_handle = reference.Load();
    }

    /// <summary>Clears a failed load, so that the next request retries.</summary>
    void ForgetFailed()
    {
        m_handle!.Release();
        (m_handle, m_loadedRef) = (null, null);
    }

    SceneObject? LoadFallbackBlocking()
    {
        if (m_fallbackBackground is not { IsValid: true }) return null;
        m_fallbackHandle ??= m_fallbackBackground.Load();
        return m_fallbackHandle.WaitForResult();
    }

    bool IsLocalReference(TemplateReference? reference)
    {
        if (reference is not { IsValid: true }) return false;
        if (reference.Key == m_fallbackBackground?.Key) return true;
        if (!m_localByKey.TryGetValue(reference.Key, out bool isLocal))
        {
            var locations = Catalogue.Locate(reference.Key);
            isLocal = locations.WaitForResult() is { Count: > 0 } && Catalogue.RemotePackOf(reference.Key) == null
                && !IsRemoteId(Catalogue.AddressTransform?.Invoke(reference.Key));
            locations.Release();
            m_localByKey[reference.Key] = isLocal;
        }

        return isLocal;
    }

    static bool IsRemoteId(string? id) =>
        id != null
        && (id.StartsWith("http://", StringComparison.OrdinalIgnoreCase)
            || id.StartsWith("https://", StringComparison.OrdinalIgnoreCase));

    /// <summary>Downloads the files if they aren't local yet.</summary>
    static void Prefetch(TemplateReference? reference)
    {
        if (reference is { IsValid: true }) FinishAsync(Catalogue.Download(reference.Key)).Forget();
    }

    static async Promise FinishAsync(AssetHandle download)
    {
        while (!download.IsDone) await Promise.Yield();
        download.Release();
    }

    void Recheck()
    {
        int level = PlayerLevel.Value;
        StartLoad(
            ReferenceFor(LevelDifficultyResolver.ResolveArena(level), LevelDifficultyResolver.ResolveBackgroundIndex(level)));
    }
}
