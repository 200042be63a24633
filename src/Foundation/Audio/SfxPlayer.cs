using Engine.Audio;
using Engine.Loop;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation.Audio;

/// <summary>
/// Plays the game's sounds, without panning. A request is silently dropped if sound is off, if that sound is
/// in its cooldown, or if all sources are busy.
/// </summary>
public sealed class SfxPlayer : Component, IEventHandler<ChangeEvent<bool>>, IEventHandler<ChangeEvent<float>>
{
    const string EnabledVariable = "Bool_SoundsEnabled";
    const string VolumeVariable = "Float_GlobalAudioVolumeMultiplier";

    /// <summary>Seconds before the same plain clip may play again.</summary>
    const float DefaultClipCooldown = 0.125f;

    /// <summary>Leaves room for many sounds at once.</summary>
    const float DefaultSfxVolumeMultiplier = 0.8f;

    const float LeastVolume = 0.001f;
    const int AudioSourcePoolSize = 32;

    /// <summary>
    /// Sounds within this many seconds add up in the ear, and from this power on each one more is softer: so no crowd gets louder than
    /// the win's jingle.
    /// </summary>
    const float CrowdSeconds = 0.4f, CrowdedPower = 0.018f;

    /// <summary>Seconds between two checks for sources that have finished.</summary>
    const float ReleaseInterval = 0.25f;

    static SfxPlayer? s_instance;

    readonly Dictionary<AudioClip, float> m_cooldownTimes = new(64);
    float m_globalAudioVolumeValue = 1;
    bool m_followsSettings;

    /// <summary>The power of the sounds that were played last, the sum of their squared powers, and when the last one was.</summary>
    float m_crowd, m_crowdSquares, m_crowdTime;

    /// <summary>The free ones; the others play a sound or are rented by a caller.</summary>
    readonly List<AudioSource> m_sources = new(AudioSourcePoolSize);

    readonly List<AudioSource> m_playingSources = new(AudioSourcePoolSize);
    int m_sourceCount;
    bool m_isReleaseLoopRunning;

    /// <summary>Made when first asked for, and there until the game ends.</summary>
    public static SfxPlayer Instance
    {
        get
        {
            if (s_instance != null) return s_instance;
            var o = new SceneObject(nameof(SfxPlayer));
            Scenes.KeepAcrossLoads(o);
            return o.Add<SfxPlayer>();
        }
    }

    public bool SfxEnabled { get; private set; }

    /// <summary>How many sounds were dropped since the start because all sources were busy.</summary>
    public int LostSounds { get; private set; }

    public override void OnCreate()
    {
        s_instance = this;
        while (m_sources.Count < AudioSourcePoolSize) AddSource();
        OnFocus(App.HasFocus);
        FollowSettings();
    }

    /// <summary>The game goes on behind other windows, but unheard.</summary>
    public override void OnFocus(bool hasFocus) => AudioMixer.Volume = hasFocus ? 1 : 0;

    /// <summary>The player's own setting; 0 when sounds are off.</summary>
    public float GetVolume() => SfxEnabled ? m_globalAudioVolumeValue : 0;

    public void PlaySfx(SfxAsset? sfx, float volumeScale)
    {
        if (!MayPlay() || sfx == null || !sfx.CanPlay || !HasFreeSource()) return;
        if (!sfx.GetClip(out var clip, out float volume, out float pitch)) return;
        sfx.MarkPlayed();
        volume *= volumeScale;

        // A jingle is heard in full over the collapse that has brought it.
        if (clip != null && !sfx.DucksMusic) volume = JoinCrowd(clip.Power, volume);
        bool isHeard = PlayInternal(clip, volume, pitch);
        if (isHeard && sfx.DucksMusic) MusicService.Instance.Duck(clip!.Seconds / pitch);
    }

    public void PlaySfx(AudioClip? clip, float volume, float pitch)
    {
        if (!MayPlay() || clip == null) return;
        if (TimeUtility.Time - m_cooldownTimes.GetValueOrDefault(clip, -1) < DefaultClipCooldown || !HasFreeSource()) return;
        m_cooldownTimes[clip] = TimeUtility.Time;
        PlayInternal(clip, volume, pitch);
    }

    public void PlaySfx(AudioData audioData, float volume, float pitch) =>
        PlaySfx(audioData.Clip, audioData.Volume * volume, audioData.Pitch * pitch);

    /// <summary>Repeats a sound for that many seconds. Always finds a source and doesn't delay the asset's next plays.</summary>
    public async Promise PlaySfxLooped(SfxAsset? sfxAsset, float loopDuration)
    {
        if (!MayPlay() || sfxAsset == null || !sfxAsset.CanPlay) return;
        using var _ = RentSource(out var source);
        if (!sfxAsset.GetClip(out var clip, out float volume, out float pitch)) return;
        volume *= m_globalAudioVolumeValue * DefaultSfxVolumeMultiplier;
        if (volume < LeastVolume) return;
        source.Stop();
        (source.Clip, source.Volume, source.Pitch, source.IsLooping) = (clip, volume, pitch, true);
        source.Play();
        for (float passed = 0; passed < loopDuration; passed += TimeUtility.ClampedDeltaTime) await Promise.NextFrame();
        if (source != null) source.Stop();
    }

    /// <summary>Takes a source out of the pool until the returned value is disposed. The pool grows as needed.</summary>
    public DisposableAudioSource RentSource(out AudioSource source)
    {
        if (m_sources.Count == 0) AddSource();
        source = TakeSource();
        return new DisposableAudioSource(source);
    }

    public void ReturnSource(AudioSource source)
    {
        if (source == null) return;
        if (m_sources.Contains(source))
        {
            Log.Exception(new InvalidOperationException($"Source returned {source.Owner.Name} is already in the pool"));
            return;
        }

        source.Stop();
        Free(source);
    }

    /// <summary>A sound may be asked for before there are any settings; it isn't heard.</summary>
    bool MayPlay()
    {
        if (!m_followsSettings) FollowSettings();
        return SfxEnabled;
    }

    void FollowSettings()
    {
        if (!Variable.IsInitialized) return;
        m_followsSettings = true;
        Variable.Get<BoolVariable>(EnabledVariable).AddValueChangedListener(this, invokeImmediately: true);
        Variable.Get<FloatVariable>(VolumeVariable).AddValueChangedListener(this, invokeImmediately: true);
    }

    /// <summary>Switched off, a jingle doesn't go on to its end.</summary>
    void IEventHandler<ChangeEvent<bool>>.OnEventReceived(ref ChangeEvent<bool> change)
    {
        SfxEnabled = change.NewValue;
        if (SfxEnabled) return;
        foreach (var source in m_playingSources)
        {
            if (source != null) source.Stop();
        }
    }

    void IEventHandler<ChangeEvent<float>>.OnEventReceived(ref ChangeEvent<float> change) =>
        m_globalAudioVolumeValue = change.NewValue;

    /// <summary>Looks for sources that have finished if none is left, as a collapse uses up all between two checks.</summary>
    bool HasFreeSource()
    {
        if (m_sources.Count == 0) ReleaseStoppedSources();
        if (m_sources.Count > 0) return true;
        LostSounds++;
        return false;
    }

    void AddSource() => m_sources.Add(new SceneObject($"SfxPlayerSource_{++m_sourceCount:00}", Owner).Add<AudioSource>());

    AudioSource TakeSource()
    {
        var source = m_sources[^1];
        m_sources.RemoveAt(m_sources.Count - 1);
        return source;
    }

    void Free(AudioSource source)
    {
        (source.Clip, source.Volume, source.Pitch, source.IsLooping) = (null, 1, 1, false);
        m_sources.Add(source);
    }

    /// <summary>
    /// Makes one of many sounds softer, but never a single one. It makes room for what is as loud and not for what is softer: so an
    /// explosion is heard over the hits around it.
    /// </summary>
    float JoinCrowd(float power, float volume)
    {
        float now = TimeUtility.UnscaledTime;
        float left = MathF.Exp((m_crowdTime - now) / CrowdSeconds);
        (m_crowd, m_crowdSquares, m_crowdTime) = (m_crowd * left, m_crowdSquares * left, now);
        power *= volume * volume;
        float rivals = m_crowdSquares < m_crowd * power ? m_crowdSquares / power : m_crowd;
        float share = MathF.Min(1, CrowdedPower / (rivals + MathF.Min(power, CrowdedPower)));
        power *= share * share;
        m_crowd += power;
        m_crowdSquares += power * power;
        return volume * share;
    }

    bool PlayInternal(AudioClip? clip, float volume, float pitch)
    {
        if (clip == null) return false;
        volume = Math.Min(m_globalAudioVolumeValue * volume * DefaultSfxVolumeMultiplier, 1);
        if (volume < LeastVolume) return false;
        var source = TakeSource();
        (source.Clip, source.Volume, source.Pitch) = (clip, volume, pitch);
        source.Play();
        m_playingSources.Add(source);
        if (m_isReleaseLoopRunning) return true;
        m_isReleaseLoopRunning = true;
        ReleaseSourceLoop().Forget();
        return true;
    }

    async Promise ReleaseSourceLoop()
    {
        await Promise.Yield();
        while (m_playingSources.Count > 0 && this != null)
        {
            ReleaseStoppedSources();
            await Promise.Wait(ReleaseInterval);
        }

        m_isReleaseLoopRunning = false;
    }

    void ReleaseStoppedSources()
    {
        for (int i = m_playingSources.Count - 1; i >= 0; i--)
        {
            var source = m_playingSources[i];
            if (source != null && source.IsPlaying) continue;
            m_playingSources.RemoveAt(i);
            if (source == null) continue;
            if (!m_sources.Contains(source)) Free(source);
            else Log.Exception(new InvalidOperationException($"Source {source.Owner.Name} is already in the pool"));
        }
    }
}

/// <summary>Returns a rented source to the <see cref="SfxPlayer"/> when it is disposed.</summary>
public readonly struct DisposableAudioSource(AudioSource source) : IDisposable
{
    public void Dispose() => SfxPlayer.Instance.ReturnSource(source);
}
