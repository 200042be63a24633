using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace Server;

/// <summary>The player's record, progress and save.</summary>
sealed partial class GameHub
{
    const int MaxUsernameLength = 20;

    public Task<CallResult<GetPlayerResponseDto>> GetPlayer(GetPlayerDto dto) =>
        Answer(() => new GetPlayerResponseDto(Account.Player) { SaveTimestamp = Account.Save?.Timestamp });

    public Task<CallResult<UpdatePlayerProfileResponseDto>> UpdatePlayerProfile(UpdatePlayerProfileDto dto) => Answer(() =>
    {
        if (dto.Username is { Length: 0 or > MaxUsernameLength })
            throw new GameException(GameExceptions.InvalidPlayerUsernameLength, dto.Username.Length);
        var player = Account.Player;
        (player.Username, player.ProfilePicture) = (dto.Username ?? player.Username, dto.ProfilePicture ?? player.ProfilePicture);
        return new UpdatePlayerProfileResponseDto(player);
    });

    public Task<CallResult<RegisterPlayerDeviceResponseDto>> RegisterPlayerDevice(RegisterPlayerDeviceDto dto) => Answer(() =>
    {
        Account.Player.Devices.RemoveAll(device => device.DeviceId == dto.DeviceId);
        Account.Player.Devices.Add(new PlayerDevice(dto.DeviceId, dto.DeviceToken, dto.Platform, build: null));
        return new RegisterPlayerDeviceResponseDto(Account.Player);
    });

    public Task<CallResult<UnregisterPlayerDeviceResponseDto>> UnregisterPlayerDevice(UnregisterPlayerDeviceDto dto) => Answer(() =>
        new UnregisterPlayerDeviceResponseDto(Account.Player.Devices.RemoveAll(device => device.DeviceId == dto.DeviceId) > 0));

    public Task<CallResult<DeletePlayerResponseDto>> DeletePlayer(DeletePlayerDto dto) =>
        Answer<DeletePlayerResponseDto>(() => throw new GameException(GameExceptions.AccountDeletionBySupport));

    public Task<CallResult<AdvertiseTestDeviceResponseDto>> AdvertiseTestDevice(AdvertiseTestDeviceDto dto) => Answer(() =>
    {
        string status = dto.Code.Length == 0 ? "not_listening" : Account.IsTester ? "already_registered" : "registered";
        Account.IsTester |= dto.Code.Length > 0;
        return new AdvertiseTestDeviceResponseDto { Status = status, ListenerOwner = "dashboard " + dto.Code };
    });

    public async Task<CallResult<SetPlayerProgressResponseDto>> SetPlayerProgress(SetPlayerProgressDto dto)
    {
        ReferralAttribution? advanced = null;
        var result = await Answer(() =>
        {
            Account.Progress = dto.Payload;
            advanced = AdvanceReferral();
            return new SetPlayerProgressResponseDto(dto.Payload);
        });
        await TellReferrer(advanced);
        return result;
    }

    public Task<CallResult<GetPlayerProgressResponseDto>> GetPlayerProgress(GetPlayerProgressDto dto) =>
        Answer(() => new GetPlayerProgressResponseDto(Account.Progress));

    public Task<CallResult<GetPlayerSaveResponseDto>> GetPlayerSave(GetPlayerSaveDto dto) => Answer(() => Account.Save switch
    {
        null => new GetPlayerSaveResponseDto(GetPlayerSaveResponseDto.None, null),
        var save when save.Timestamp == dto.KnownTimestamp => new(GetPlayerSaveResponseDto.Unchanged, null),
        var save => new(GetPlayerSaveResponseDto.Changed, save),
    });

    public Task<CallResult<UpdatePlayerSaveResponseDto>> UpdatePlayerSave(UpdatePlayerSaveDto dto) => Answer(() =>
    {
        var update = dto.Update ?? new PlayerSaveUpdate();
        var held = Account.Save;
        if (held != null && update.UpdateId == Account.LastUpdateId)
            return new UpdatePlayerSaveResponseDto(UpdatePlayerSaveResponseDto.Success, held.Timestamp, null);
        if (held?.Timestamp > update.PrevTimestamp) return new(UpdatePlayerSaveResponseDto.RemoteSaveIsNewer, held.Timestamp, held);

        Account.Apply(update, server.Now);
        bool wasOlder = (held?.Timestamp ?? DateTime.MinValue) < update.PrevTimestamp;
        int status = wasOlder ? UpdatePlayerSaveResponseDto.RemoteSaveIsOlder : UpdatePlayerSaveResponseDto.Success;
        return new(status, Account.Save!.Timestamp, null);
    });
}
