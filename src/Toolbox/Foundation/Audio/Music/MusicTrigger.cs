namespace Foundation.Audio;

/// <summary>Requests a piece of music for the scene that it is in.</summary>
public sealed class MusicTrigger : Component
{
    [Authored] public string MusicName { get; set; } = "";

    public override void OnEnable() => MusicService.Instance.PlayAsync(MusicName).Forget();
}
