using Engine.Device;
using Foundation.WorkScheduling;

namespace Foundation;

/// <summary>The token that proves who is signed in. It stays in memory and is never logged.</summary>
public sealed partial class FirebaseAuthWrapper
{
    const string IdTokenKey = "firebase_id_token";
    const float TokenRetrySeconds = 4;
    const float TokenCheckSeconds = 30;

    public string? IdToken
    {
        get => Config.Get<string>(IdTokenKey);
        set => WriteOrDelete(IdTokenKey, value, ConfigFlags.DontSave);
    }

    /// <summary>A new token, or null without a user.</summary>
    public async Promise<string?> RefreshTokenAsync()
    {
        if (m_firebase is not { } firebase || m_currentUser is not { } user) return null;
        LogMessage("Refreshing Firebase id token...");
        try
        {
            string? token = await firebase.Auth.GetIdToken(user, forceRefresh: true);
            return TryStoreIdToken(user, token) ? token : null;
        }
        catch
        {
            if (IsAcceptedUser(user)) IdToken = null;
            throw;
        }
    }

    /// <summary>For the server, which takes the player over from Firebase.</summary>
    public Task<string?> GetIdTokenForMigrationAsync() =>
        m_firebase?.Auth is { CurrentUser: { } user } auth
            ? auth.GetIdToken(user, forceRefresh: false)
            : Task.FromResult<string?>(null);

    /// <summary>Early versions of the game kept the token on the disk, which is unsafe.</summary>
    static void RemoveStoredToken()
    {
        const string Done = "firebase_id_token_purged_v1";
        if (Preferences.GetInt(Done) != 0) return;
        Config.Delete(IdTokenKey);
        GlobalSave.SaveToDisk();
        Preferences.SetInt(Done, 1);
        Preferences.Save();
    }

    async Promise IdTokenLoopAsync()
    {
        while (!Service.AppIsQuitting)
        {
            await Promise.Wait(TokenCheckSeconds, Service.AppQuitCancellationToken);
            EnqueueTokenWork();
        }
    }

    void OnIdTokenChanged()
    {
        if (m_firebase!.Auth.CurrentUser == null) IdToken = null;
        else EnqueueTokenWork();
    }

    void EnqueueTokenWork() => SdkWork.Enqueue(
        "FirebaseAuthWrapper.GetTokenAsyncWork", WorkScheduling.RetryPolicy.Constant(TokenRetrySeconds), async () =>
        {
            if (m_currentUser is not { } user) return WorkStatus.Success;
            string? token = await m_firebase!.Auth.GetIdToken(user, forceRefresh: false);
            return TryStoreIdToken(user, token) ? WorkStatus.Success : WorkStatus.Retry;
        });

    /// <summary>A token can arrive when another user is signed in already.</summary>
    bool TryStoreIdToken(FirebaseUser user, string? token)
    {
        if (!IsAcceptedUser(user))
        {
            LogMessage($"Ignoring Firebase id token for inactive user {user.UserId}.");
            return false;
        }

        IdToken = token;
        return !string.IsNullOrWhiteSpace(token);
    }

    bool IsAcceptedUser(FirebaseUser user) =>
        user.UserId == m_currentUser?.UserId && user.UserId == m_firebase?.Auth.CurrentUser?.UserId;
}
