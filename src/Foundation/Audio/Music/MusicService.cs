using Engine.Audio;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;
using Foundation.Asynchronous;
using Foundation.Timing;
using Foundation.Tweening;

namespace Foundation.Audio;

/// <summary>
/// The background music. The base piece belongs to the player's current location; a screen can override it; and a short piece can
/// play once, after which the requested one follows without a gap.
/// </summary>
public sealed class MusicService :
    Service<MusicService>, IEventHandler<ChangeEvent<float>>, IEventHandler<ChangeEvent<bool>>
{
    /// <summary>Half the amplitude: -6 dB.</summary>
    const float DuckedVolume = 0.5f;
    const float DuckSeconds = 0.1f;
    const float UnduckSeconds = 0.5f;

    /// <summary>Seconds before the end of a piece that plays once at which the next is scheduled.</summary>
    const double FollowUpScheduleWindowSeconds = 0.5;

    [Authored] float m_fadeInDuration = 0.5f;
    [Authored] EaseSelector m_fadeInEase = JTEase.Linear;
    [Authored] float m_fadeOutDuration = 0.5f;
    [Authored] EaseSelector m_fadeOutEase = JTEase.Linear;

    readonly VolumeFade m_scriptingVolume = new();
    readonly VolumeFade m_duckVolume = new();
    float? m_duckedUntil;
    bool m_hasFocus;

    /// <summary>The next piece fades in here.</summary>
    MusicPlayer m_idlePlayer = null!;
    MusicPlayer m_currentPlayer = null!;
    string? m_baseMusicName;
    string? m_overrideMusicName;
    bool m_inProgress;
    string? m_pendingMusicName;
    bool m_pendingIsOnce;

    /// <summary>Lets a waiting follow-up check whether it is still wanted.</summary>
    int m_switchGeneration;
    readonly Dictionary<string, RuntimeClipEntry> m_runtimeEntries = [];
    readonly List<string> m_unloadBuffer = [];

    /// <summary>Waits for the end of the piece that plays once.</summary>
    string? m_playOnceFollowUpName;

    /// <summary>Of all music, to leave room for sounds.</summary>
    [Authored] public float VolumeMultiplier { get; set; } = 0.9f;

    [Authored] public FloatVariable GlobalMusicVolume { get; set; } = null!;

    [Authored] public BoolVariable MusicEnabled { get; set; } = null!;

    [Authored] public List<MusicEntry> Entries { get; set; } = [];

    public string? CurrentMusicName { get; private set; }

    public string? WantedMusicName => string.IsNullOrEmpty(m_overrideMusicName) ? m_baseMusicName : m_overrideMusicName;

    public override void OnCreate()
    {
        base.OnCreate();
        (m_idlePlayer, m_currentPlayer) = (MakePlayer(0), MakePlayer(1));
        m_hasFocus = true;
        GlobalMusicVolume.AddValueChangedListener(this, invokeImmediately: true);
        MusicEnabled.AddValueChangedListener(this, invokeImmediately: true);
    }

    public override void OnUpdate()
    {
        if (TimeUtility.UnscaledTime >= m_duckedUntil)
        {
            m_duckedUntil = null;
            m_duckVolume.MoveTo(1, UnduckSeconds);
        }

        bool isScripted = m_scriptingVolume.Advance(TimeUtility.ClampedDeltaTime);
        if (m_duckVolume.Advance(TimeUtility.UnscaledDeltaTime) || isScripted) UpdateVolume();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        m_hasFocus = hasFocus;
        UpdateVolume();
    }

    /// <summary>The volume factor from the settings; 0 while the window has no focus.</summary>
    public float GetVolume() => m_hasFocus && MusicEnabled.Value
        ? VolumeMultiplier * GlobalMusicVolume.Value * m_scriptingVolume.Value * m_duckVolume.Value
        : 0;

    public void SetScriptingVolume(float volume)
    {
        m_scriptingVolume.Set(volume);
        UpdateVolume();
    }

    /// <summary>Completes at once; the fade runs on.</summary>
    public Promise AnimateScriptingVolume(float volume, float duration)
    {
        m_scriptingVolume.MoveTo(volume, duration);
        return Promise.Resolved();
    }

    public void StopScriptingVolumeAnimation() => m_scriptingVolume.Stop();

    /// <summary>Ducks the music for that many seconds, to let a jingle through.</summary>
    public void Duck(float seconds)
    {
        m_duckedUntil = Math.Max(m_duckedUntil ?? 0, TimeUtility.UnscaledTime + seconds);
        m_duckVolume.MoveTo(DuckedVolume, DuckSeconds);
    }

    /// <summary>Sets the base music, and plays it unless an override is active.</summary>
    public Promise PlayAsync(string musicName)
    {
        if (!HasName(musicName)) return Promise.Resolved();
        m_baseMusicName = musicName;
        return string.IsNullOrEmpty(m_overrideMusicName) ? SwitchAsync(musicName, once: false) : Promise.Resolved();
    }

    /// <summary>Sets or clears a piece that overrides the base music.</summary>
    public void SetOverrideMusic(string? musicName)
    {
        m_overrideMusicName = musicName;
        if (!string.IsNullOrEmpty(WantedMusicName)) SwitchAsync(WantedMusicName, once: false).Forget();
    }

    /// <summary>Plays a piece once, at once; then the wanted one follows.</summary>
    public Promise PlayOnceAsync(string musicName) =>
        HasName(musicName) ? SwitchAsync(musicName, once: true) : Promise.Resolved();

    public void StopAllMusicPlayers()
    {
        m_idlePlayer.FadeOutAsync(m_fadeOutDuration, m_fadeOutEase).Forget();
        m_currentPlayer.FadeOutAsync(m_fadeOutDuration, m_fadeOutEase).Forget();
    }

    void IEventHandler<ChangeEvent<float>>.OnEventReceived(ref ChangeEvent<float> change) => UpdateVolume();

    void IEventHandler<ChangeEvent<bool>>.OnEventReceived(ref ChangeEvent<bool> change) => UpdateVolume();

    static MusicPlayer MakePlayer(int number)
    {
        var o = new SceneObject($"MusicPlayer_{number}");
        Scenes.KeepAcrossLoads(o);
        return o.Add<MusicPlayer>();
    }

    void UpdateVolume()
    {
        m_idlePlayer.UpdateVolume();
        m_currentPlayer.UpdateVolume();
    }

    bool HasName(string musicName)
    {
        if (!string.IsNullOrWhiteSpace(musicName)) return true;
        Log.Exception(new ArgumentException("[MusicService] Music name is empty"));
        return false;
    }

    /// <summary>One switch runs at a time; of those requested meanwhile, only the last one follows.</summary>
    async Promise SwitchAsync(string musicName, bool once)
    {
        // While a switch runs, the current piece is the one that fades out: asking for it means going back.
        if (!once && !m_inProgress && CurrentMusicName == musicName) return;
        if (m_inProgress)
        {
            (m_pendingMusicName, m_pendingIsOnce) = (musicName, once);
            return;
        }

        m_inProgress = true;
        int generation = ++m_switchGeneration;
        try
        {
            if (await LoadAsync(musicName) is { } entry) await SwitchToAsync(entry, once, generation);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("[MusicService] Failed to play music: " + musicName, exception));
        }

        m_inProgress = false;
        PlayPending();
    }

    async Promise SwitchToAsync(RuntimeClipEntry entry, bool once, int generation)
    {
        var followUp = once && !string.IsNullOrEmpty(WantedMusicName) && WantedMusicName != entry.Name
            ? await LoadAsync(WantedMusicName)
            : null;
        m_playOnceFollowUpName = followUp?.Name;
        await PlayClipAsync(entry, once);
        CurrentMusicName = entry.Name;
        UnloadUnused();
        if (followUp != null) FollowPlayOnceAsync(generation, followUp).Forget();
    }

    async Promise PlayClipAsync(RuntimeClipEntry entry, bool once)
    {
        var (next, previous) = (m_idlePlayer, m_currentPlayer);
        await Promise.WhenAll(
            next.FadeInAsync(entry, once ? 0 : m_fadeInDuration, m_fadeInEase, loop: !once),
            previous.FadeOutAsync(once ? 0 : m_fadeOutDuration, m_fadeOutEase));
        (m_idlePlayer, m_currentPlayer) = (previous, next);
    }

    async Promise FollowPlayOnceAsync(int generation, RuntimeClipEntry followUp)
    {
        var (next, once) = (m_idlePlayer, m_currentPlayer);
        double remaining;
        while (!once.TryGetRemainingSeconds(out remaining) || remaining > FollowUpScheduleWindowSeconds)
        {
            await Promise.Yield();
            if (generation != m_switchGeneration) return;
        }

        next.PlayScheduled(followUp, once.EndsAt);
        (m_idlePlayer, m_currentPlayer) = (once, next);
        CurrentMusicName = followUp.Name;
        m_playOnceFollowUpName = null;
        await Promise.Wait((float)remaining + 0.1f);
        if (generation != m_switchGeneration) return;
        once.StopIfFinished();
        UnloadUnused();
    }

    void PlayPending()
    {
        string? name = m_pendingMusicName;
        m_pendingMusicName = null;
        if (!string.IsNullOrEmpty(name) && (m_pendingIsOnce || name != CurrentMusicName))
            SwitchAsync(name, m_pendingIsOnce).Forget();
    }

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
        await Promise.WaitUntil(() => clip.IsReadyFrom(entry.ResumePosition));
        return m_runtimeEntries[musicName] = new RuntimeClipEntry(entry, handle, clip);
    }

    /// <summary>Music takes much memory: only what plays, or is about to, stays loaded.</summary>
    void UnloadUnused()
    {
        foreach (string name in m_runtimeEntries.Keys)
        {
            if (name != CurrentMusicName && name != m_playOnceFollowUpName) m_unloadBuffer.Add(name);
        }

        foreach (string name in m_unloadBuffer)
        {
            if (!m_runtimeEntries.Remove(name, out var entry)) continue;
            entry.OperationHandle.Release();
            Catalogue.ReleaseUnused<AudioClip>(entry.Entry.AudioClipReference.Key);
        }

        m_unloadBuffer.Clear();
    }
}

/// <summary>A piece of music by the name under which the game asks for it.</summary>
public sealed class MusicEntry
{
    [Authored] public string Name { get; set; } = "";

    [Authored] public AssetReference<AudioClip> AudioClipReference { get; set; } = new("");

    [Authored] public float Volume { get; set; } = 1;

    /// <summary>Goes on where it was last left, so that its start isn't all that is ever heard.</summary>
    [Authored] public bool Resumes { get; set; }

    /// <summary>Where a piece that resumes goes on, in samples.</summary>
    internal int ResumePosition { get; set; }
}

/// <summary>A volume that can fade towards a target.</summary>
sealed class VolumeFade
{
    float m_target = 1;
    float m_speed;

    public float Value { get; private set; } = 1;

    public void Set(float volume) => Value = m_target = volume;

    /// <summary>In a straight line, over that many seconds.</summary>
    public void MoveTo(float volume, float seconds)
    {
        m_target = volume;
        m_speed = seconds > 0 ? MathF.Abs(volume - Value) / seconds : float.PositiveInfinity;
    }

    public void Stop() => m_target = Value;

    /// <returns>Whether the volume has changed.</returns>
    public bool Advance(float seconds)
    {
        if (Value == m_target) return false;
        Value = Mathx.MoveTowards(Value, m_target, m_speed * seconds);
        return true;
    }
}
