using Engine.Objects;

namespace Foundation.Audio;

/// <summary>Asks for the music of the place it stands in.</summary>
public sealed class MusicTrigger : Component
{
    [Authored] public string MusicName { get; set; } = "";

    public override void OnEnable() => MusicService.Instance.PlayAsync(MusicName).Forget();
}
