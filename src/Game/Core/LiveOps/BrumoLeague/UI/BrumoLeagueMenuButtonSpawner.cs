namespace Core.LiveOps.BrumoLeague;

/// <inheritdoc/>
public sealed class BrumoLeagueMenuButtonSpawner : FeatureButtonSpawner<BrumoLeagueService>
{
    protected override void OnSpawned(SceneObject instance)
    {
        const string Consequence = "its sequences and tutorial tint stay unwired.";
        if (!instance.TryGet(out BrumoLeagueMenuButton? button))
            Log.Error($"{BrumoLeagueService.LogTag} Button_BrumoLeague has no BrumoLeagueMenuButton on its root — {Consequence}");
        else if (UIController.Instance == null)
            Log.Error($"{BrumoLeagueService.LogTag} No UIController to attach the menu button to — {Consequence}");
        else UIController.Instance.BrumoLeagueButton.Attach(button);
    }
}
