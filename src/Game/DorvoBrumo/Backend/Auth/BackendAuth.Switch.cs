using System.Diagnostics.CodeAnalysis;
using Engine.Device;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Auth;

/// <summary>
/// Switching to another account. Two markers on disk let the next connect finish it after a crash: one while the server's answer
/// is awaited, one until the switch has been acknowledged.
/// </summary>
public sealed partial class BackendAuth
{
    const string SwitchPendingPrefsKey = "qeb_identity_switch_pending";
    const string SwitchAckPrefsKey = "qeb_identity_switch_ack";

    public bool IsSwitchAnswerPending => Preferences.GetInt(SwitchPendingPrefsKey) == 1;

    public void MarkSwitchAnswerPending()
    {
        Preferences.SetInt(SwitchPendingPrefsKey, 1);
        Preferences.Save();
    }

    public void ClearSwitchAnswerPending() => DeletePreference(SwitchPendingPrefsKey);

    public bool TryGetPendingSwitchAck([NotNullWhen(true)] out string? switchId, [NotNullWhen(true)] out string? playerId)
    {
        (switchId, playerId) = Preferences.GetText(SwitchAckPrefsKey).Split(':', 2) is [{ Length: > 0 } id, var player]
            ? (id, player)
            : default;
        return switchId != null && playerId != null;
    }

    public void ClearPendingSwitchAck() => DeletePreference(SwitchAckPrefsKey);

    /// <summary>
    /// Adopts the other account's session. The device key is kept, and still signs in to the device's own account.
    /// </summary>
    public async Task AdoptSwitchAsync(AccountSwitchDto accountSwitch)
    {
        await m_loginLock.WaitAsync();
        try
        {
            m_loginGeneration++;
            if (!await StoreRefreshTokenAsync(accountSwitch.RefreshToken))
                LogInfo("Could not store the switched session's refresh token; the next launch reopens the phone account.");
            TakeSession(accountSwitch.PlayerId, accountSwitch.Kind, accountSwitch.AccessToken, accountSwitch.ExpiresIn);
        }
        finally
        {
            m_loginLock.Release();
        }

        string playerId = accountSwitch.PlayerId ?? "";
        Preferences.SetText(SwitchAckPrefsKey, accountSwitch.SwitchId + ":" + playerId);
        ClearSwitchAnswerPending();
        string previous = PublishIdentity(playerId);
        if (previous != playerId) PlayerChanged?.Invoke(previous, playerId);
        LogInfo($"Switched to player {playerId} ({accountSwitch.Kind}, {accountSwitch.Reason}).");
    }

    /// <summary>After this, the next start counts as a new install. Nothing signs in again before then.</summary>
    public async Task ForgetLocalIdentityAsync()
    {
        await ForgetLoginAsync();
        if (await SecureStore.GetAsync(DeviceKeyKey, SecureScope.Persistent) is { Length: > 0 } key)
            await ForgetDeviceKeyAsync(key);
        await SecureStore.DeleteAsync(InstallRequestIdKey, SecureScope.Persistent);
        ClearSwitchAnswerPending();
        ClearPendingSwitchAck();
        LogInfo("Local identity forgotten (refresh token, device key, install request id).");
    }
}
