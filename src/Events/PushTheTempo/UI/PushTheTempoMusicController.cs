using Foundation.Audio;

namespace Core.LiveOps.PushTheTempo;

/// <summary>Lays the fairground's music over the menu's for as long as it is on.</summary>
public sealed class PushTheTempoMusicController : Component
{
    [Authored] string m_idleLoopMusicName = "push_the_tempo_loop";
    [Authored] string m_spinMusicName = "push_the_tempo_spin";

    bool m_overrideSet;

    public override void OnEnable()
    {
        m_overrideSet = m_idleLoopMusicName.Length > 0;
        if (m_overrideSet) MusicService.Instance.SetOverrideMusic(m_idleLoopMusicName);
    }

    public override void OnDisable()
    {
        if (m_overrideSet) MusicService.Instance.SetOverrideMusic(null);
        m_overrideSet = false;
    }

    /// <summary>Once; the loop follows.</summary>
    public void PlaySpin()
    {
        if (m_overrideSet && m_spinMusicName.Length > 0) MusicService.Instance.PlayOnceAsync(m_spinMusicName).Forget();
    }

    /// <summary>For a spin that was over long before its music.</summary>
    public void CutSpin()
    {
        if (m_overrideSet) MusicService.Instance.SetOverrideMusic(m_idleLoopMusicName);
    }
}
