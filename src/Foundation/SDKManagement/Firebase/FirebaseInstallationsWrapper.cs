/*
 * Fetches the Firebase installation id in a retried work step and stores it in Config, so later
 * calls to Initialize skip the request. InstallationId reads the stored value and is empty until a
 * fetch has succeeded.
 */
using Foundation.WorkScheduling;

namespace Foundation;

/// <summary>Fetches the install's id at Firebase once and keeps it.</summary>
public sealed class FirebaseInstallationsWrapper
{
    const string IdKey = "firebase_installation_id";

    public string InstallationId => Config.Get(IdKey, "");

    public void Initialize(IFirebase firebase)
    {
        if (!string.IsNullOrWhiteSpace(InstallationId)) return;
        SdkWork.Enqueue("Firebase.FetchInstallationId", WorkScheduling.RetryPolicy.Default, async () =>
        {
            string id = await firebase.GetInstallationId();
            if (string.IsNullOrWhiteSpace(id)) return WorkStatus.Retry;
            Config.Set(IdKey, id);
            return WorkStatus.Success;
        });
    }
}
