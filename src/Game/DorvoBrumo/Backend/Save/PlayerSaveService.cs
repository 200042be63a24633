namespace DorvoBrumo.Backend.Save;

/// <summary>The player's progress in the cloud. There is no cloud yet.</summary>
public sealed class PlayerSaveService : Service<PlayerSaveService>
{
    /// <summary>A good moment to send what has changed.</summary>
    public void OnLevelEnded() { }

    public void OnApplicationPaused() { }

    /// <summary>What the screens do while another save takes the place of this device's.</summary>
    /// <param name="showLoading">Runs its first action behind a cover, and the second when that is gone.</param>
    public static void ConfigureResetUi(Func<bool> isBusy, Action closeAllPopups, Action<Action?, Action?> showLoading) { }
}
