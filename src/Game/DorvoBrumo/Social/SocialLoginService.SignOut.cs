using DorvoBrumo.Backend.Auth;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Social;

/// <summary>Signing out, which takes a guest of an account back to the device's own; and the developers' reset.</summary>
public sealed partial class SocialLoginService
{
    /// <inheritdoc cref="LoginAsync"/>
    public Promise LogoutAsync(
        SocialCredentialType type, ILoginCallbackHandler? handler = null, SocialLoginAttempt? attempt = null) =>
        RunOperationAsync(
            type, SocialLoginAttempt.SignOut, attempt, tap => LogoutInternalAsync(tap, type, handler),
            failure => handler?.OnLogoutFailed(type, failure), Toast);

    /// <summary>Whether the server has retired this device's identity. The caller then wipes the local data and quits.</summary>
    public async Promise<bool> ResetIdentityAsync(bool deleteAccount)
    {
        if (IsBusy || !IdentityAvailable || Backend.SwitchInProgress || Save.IsResetPending)
        {
            Warn("Reset identity refused: offline, legacy login, or a switch/restore is in progress.");
            return false;
        }

        m_hasActiveOperation = true;
        try
        {
            var result = await Backend.DevResetIdentityAsync(deleteAccount);
            if (result is not { Success: true })
            {
                bool isProduction = result?.ErrorCode == GameExceptions.IdentityToolNotAllowed;
                Warn($"Reset identity refused: the backend {(isProduction ? "is a production deployment" : "did not answer")}.");
                return false;
            }

            await Backend.Auth!.ForgetLocalIdentityAsync();
            Backend.ForgetSignedInProviders();
            BackendAuth.Firebase?.SignOut();
            LogInfo($"Identity reset (deleteAccount: {deleteAccount}): binding retired, local credentials forgotten.");
            return true;
        }
        finally
        {
            m_hasActiveOperation = false;
        }
    }

    async Task LogoutInternalAsync(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        if (!IdentityAvailable || !IsSignedInWith(type)) throw new LoginFailedException("not_available", ConnectionProblemKey);
        var origin = SwitchOrigin.Now();
        bool mayEndSession = SignOutEndsSession(type);
        if (mayEndSession)
        {
            await PrepareForSwitchAsync();
        }
        else
        {
            if (!await WaitForFlushIdleAsync()) throw NotSaved("flush_in_flight");
            // The server may end the session all the same, and what wasn't sent would be replaced.
            await SendSaveAsync();
        }

        var accountSwitch = await SignOutOnServerAsync(attempt.Provider, mayEndSession);
        if (accountSwitch != null) await RunSwitchTailAsync(accountSwitch, origin, attempt);
        TalvenAnalytics.SendEvent(
            new SignInMethodSignedOutAnalyticsEvent(attempt.Id, attempt.Provider, origin.PlayerId, accountSwitch != null));
        handler?.OnLogoutSuccess(type);
        attempt.Succeed();
        if (!IsHeldForUpdate) ShowSignedOut();
    }

    /// <summary>The switch that the sign-out has caused, with the gates held; null if the player stays with the account.</summary>
    async Task<AccountSwitchDto?> SignOutOnServerAsync(string provider, bool mayEndSession)
    {
        var result = await Backend.SignOutProviderAsync(provider);
        LogInfo($"SignOutProvider {provider} (mayEndSession {mayEndSession}): " + Describe(result, answer =>
            $"endsSession={answer?.EndsSession} switch={answer?.Switch?.SwitchId ?? "none"} "
            + $"signedIn [{JoinProviders(answer?.SignedInProviders)}]"));
        if (result == null)
        {
            return (mayEndSession ? await RecoverLostSwitchAnswerAsync() : null)
                ?? throw new LoginFailedException("sign_out_unanswered", ConnectionProblemKey);
        }

        if (result is { Success: true, Value1.Switch: { } made })
        {
            HoldSwitchGates();
            return made;
        }

        if (mayEndSession) ReleaseSwitchGates(clearPending: true);
        if (result is not { Success: true, Value1: { } stays })
            throw new LoginFailedException("sign_out_refused", ConnectionProblemKey, $"{result.ErrorCode}");
        Backend.SetSignedInProviders(stays.SignedInProviders, null);
        return null;
    }
}
