using Engine.Audio;
using Engine.Content;
using Foundation.Audio;

namespace Core.Gameplay;

/// <summary>How an arena sounds: waves or wind, its piece of music, and the call in the music's key with which play opens.</summary>
public sealed class ArenaSound : Component
{
    /// <summary>For an arena that names none.</summary>
    const string GeneralMusic = "gameplay";

    static ArenaSound? s_current;

    [Authored] string m_music = GeneralMusic;

    /// <summary>Loaded once the arena is shown: the game prepares it long before.</summary>
    [Authored] AssetReference<SfxAsset>? m_startSfx;

    [Authored] AssetReference<AudioClip>? m_ambience;

    /// <summary>Barely there, far below the music.</summary>
    [Authored] float m_ambienceVolume = 0.06f;

    AssetHandle<SfxAsset>? m_loadedStartSfx;
    AssetHandle<AudioClip>? m_loadedAmbience;
    AudioSource m_source = null!;

    /// <summary>The piece of the arena that is shown.</summary>
    public static string Music => s_current != null ? s_current.m_music : GeneralMusic;

    public override void OnCreate()
    {
        (m_loadedStartSfx, m_loadedAmbience) = (m_startSfx?.Load(), m_ambience?.Load());
        m_source = Owner.Add<AudioSource>();
        (m_source.Clip, m_source.IsLooping) = (m_loadedAmbience?.WaitForResult(), true);
        FollowSettings();
    }

    public override void OnEnable()
    {
        s_current = this;
        m_source.Play();
    }

    public override void OnUpdate() => FollowSettings();

    public override void OnDisable()
    {
        m_source.Stop();
        if (ReferenceEquals(s_current, this)) s_current = null;
    }

    public override void OnDestroy()
    {
        m_loadedStartSfx?.Release();
        m_loadedAmbience?.Release();
    }

    public static void PlayStart()
    {
        if (s_current != null) SfxPlayer.Instance.PlaySfx(s_current.m_loadedStartSfx?.WaitForResult(), 1);
    }

    void FollowSettings() => m_source.Volume = m_ambienceVolume * SfxPlayer.Instance.GetVolume();
}
