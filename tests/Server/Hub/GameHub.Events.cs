using ZarederIdeve.Contracts.Entities.Events;

namespace Server;

/// <summary>Events: every instance that is named exists, is open, and has one lobby for all.</summary>
sealed partial class GameHub
{
    const string Finalized = "finalized";

    public Task<CallResult<SetEventProgressResponseDto>> SetEventProgress(SetEventProgressDto dto) =>
        Answer(() => new SetEventProgressResponseDto(OpenProgress(dto.EventInstanceId), dto.Payload));

    public Task<CallResult<ClaimStepRewardsResponseDto>> ClaimStepRewards(ClaimStepRewardsDto dto) => Answer(() =>
    {
        var progress = OpenProgress(dto.EventInstanceId);
        int[] fresh = [.. (dto.Steps ?? []).Except(progress.ClaimedSteps!)];
        if (fresh.Length == 0) throw new GameException(GameExceptions.EventStepsAlreadyClaimed, dto.EventInstanceId);
        progress.ClaimedSteps!.AddRange(fresh);
        return new ClaimStepRewardsResponseDto(progress, null);
    });

    public Task<CallResult<FinalizeEventResponseDto>> FinalizeEvent(FinalizeEventDto dto) => Answer(() =>
    {
        var progress = OpenProgress(dto.EventInstanceId);
        (progress.State, progress.FinalizedAt) = (Finalized, server.Now);
        return new FinalizeEventResponseDto(progress, null);
    });

    public Task<CallResult<GetEventProgressResponseDto>> GetEventProgress(GetEventProgressDto dto) =>
        Answer(() => new GetEventProgressResponseDto(Account.Events.GetValueOrDefault(dto.EventInstanceId ?? "")));

    public Task<CallResult<JoinEventLobbyResponseDto>> JoinEventLobby(JoinEventLobbyDto dto) => Answer(() =>
    {
        var progress = OpenProgress(dto.EventInstanceId);
        progress.LobbyId = dto.EventInstanceId;
        return new JoinEventLobbyResponseDto(Lobby(dto.EventInstanceId), progress);
    });

    public Task<CallResult<GetEventLobbyResponseDto>> GetEventLobby(GetEventLobbyDto dto) =>
        Answer(() => new GetEventLobbyResponseDto(Lobby(dto.EventInstanceId)));

    PlayerEventProgress OpenProgress(string? instanceId)
    {
        if (string.IsNullOrEmpty(instanceId)) throw new GameException(GameExceptions.EventInstanceWithIdNotFound, instanceId);
        Account.Events.TryAdd(instanceId, new PlayerEventProgress
        {
            Id = PlayerEventProgress.BuildId(instanceId, Session.PlayerId, PlayerEventProgress.FirstEntry),
            PlayerId = Session.PlayerId,
            EventInstanceId = instanceId,
            State = "open",
        });
        var progress = Account.Events[instanceId];
        if (progress.State == Finalized) throw new GameException(GameExceptions.EventAlreadyFinalized, instanceId);
        progress.UpdatedAt = server.Now;
        return progress;
    }

    EventLobbyView Lobby(string? instanceId)
    {
        var standings = State.Accounts.Values
            .Where(account => account.Events.GetValueOrDefault(instanceId ?? "")?.LobbyId != null)
            .Select((account, index) => new EventLobbyStandingEntry
            {
                Rank = index + 1,
                PlayerId = account.Player.Id,
                Username = account.Player.Username,
                ProfilePicture = account.Player.ProfilePicture,
            })
            .ToList();
        return new EventLobbyView { Id = instanceId, EventInstanceId = instanceId, Size = standings.Count, Standings = standings };
    }
}
