using Engine.Objects;
using Foundation.Tweening;

namespace Foundation.Audio;

/// <summary>Switching pieces. One switch runs at a time; of those requested meanwhile, only the last one follows.</summary>
public sealed partial class MusicService
{
    /// <summary>Seconds before the end of a piece that plays once at which the next is scheduled.</summary>
    const double FollowUpScheduleWindowSeconds = 0.5;

    [Authored] float m_fadeInDuration = 0.5f;
    [Authored] EaseSelector m_fadeInEase = JTEase.Linear;
    [Authored] float m_fadeOutDuration = 0.5f;
    [Authored] EaseSelector m_fadeOutEase = JTEase.Linear;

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

    public string? CurrentMusicName { get; private set; }

    public string? WantedMusicName => string.IsNullOrEmpty(m_overrideMusicName) ? m_baseMusicName : m_overrideMusicName;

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

    bool HasName(string musicName)
    {
        if (!string.IsNullOrWhiteSpace(musicName)) return true;
        Log.Exception(new ArgumentException("[MusicService] Music name is empty"));
        return false;
    }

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
}
