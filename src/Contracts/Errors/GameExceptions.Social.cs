/*
 * Assigns codes and texts to failures around teams (3000s), leaderboards (6000), friendships
 * (7000s) and profile content (9000s). Each constant is paired with an English and a Turkish text
 * through ErrorText, and the static constructor of GameExceptions turns such pairs into lookup
 * tables by reflection. The placeholder numbers are the contract with the callers: both languages
 * of one code receive the same arguments in the same order, even where the Turkish sentence
 * mentions them in another order. Reordering or renumbering placeholders in one language alone
 * would swap ids in its messages.
 */
namespace ZarederIdeve.Contracts.Errors;

// Teams, leaderboards, friends and profiles.
public static partial class GameExceptions
{
    [ErrorText("Team with id \"{0}\" not found.", "\"{0}\" kimlikli takım bulunamadı.")]
    public const int TeamWithIdNotFound = 3000;

    [ErrorText("Team with short id \"{0}\" not found.", "\"{0}\" kısa kimlikli takım bulunamadı.")]
    public const int TeamWithShortIdNotFound = 3001;

    [ErrorText("Team feed item with id \"{0}\" not found.", "\"{0}\" kimlikli takım akışı öğesi bulunamadı.")]
    public const int TeamFeedWithIdNotFound = 3002;

    /// <summary>
    /// Arguments are the request id, then the team id. With "r1" and "t1" the English text names r1
    /// first, while the Turkish text starts with {1} and so names t1 first; the argument order
    /// stays the same.
    /// </summary>
    [ErrorText("Team help request with id \"{0}\" for team with id \"{1}\" not found.",
        "\"{1}\" kimlikli takım için \"{0}\" kimlikli yardım isteği bulunamadı.")]
    public const int TeamHelpRequestWithIdNotFound = 3003;

    [ErrorText("Team with id \"{0}\" is full.", "\"{0}\" kimlikli takım dolu.")]
    public const int TeamIsFull = 3004;

    /// <summary>
    /// Takes the player id alone, for a player without any team. The next code, 3006, is about one
    /// particular team and needs the team id as a second argument.
    /// </summary>
    [ErrorText("Player with id \"{0}\" is not in a team.", "\"{0}\" kimlikli oyuncu bir takımda değil.")]
    public const int PlayerNotInATeam = 3005;

    [ErrorText("Player with id \"{0}\" is not in team with id \"{1}\".",
        "\"{0}\" kimlikli oyuncu \"{1}\" kimlikli takımda değil.")]
    public const int PlayerNotInTeam = 3006;

    [ErrorText("Player with id \"{0}\" is already in team with id \"{1}\".",
        "\"{0}\" kimlikli oyuncu zaten \"{1}\" kimlikli takımda.")]
    public const int PlayerAlreadyInTeam = 3007;

    [ErrorText("Player with id \"{0}\" is not allowed to join team with id \"{1}\".",
        "\"{0}\" kimlikli oyuncunun \"{1}\" kimlikli takıma katılma izni yok.")]
    public const int PlayerNotAllowedToJoinTeam = 3008;

    [ErrorText("Player with id \"{0}\" has a pending join request for team with id \"{1}\".",
        "\"{0}\" kimlikli oyuncunun \"{1}\" kimlikli takım için bekleyen bir katılma isteği var.")]
    public const int PlayerHasPendingTeamJoinRequest = 3009;

    /// <summary>
    /// The constant says public where the text says open; both mean a team for which join requests
    /// are not processed. Code 3011 is the opposite case, a team that is not open.
    /// </summary>
    [ErrorText("Can't process join request for open team with id \"{0}\".",
        "\"{0}\" kimlikli açık takım için katılma isteği işlenemez.")]
    public const int CantProcessJoinRequestForPublicTeam = 3010;

    [ErrorText("Team with id \"{0}\" is not open.", "\"{0}\" kimlikli takım açık değil.")]
    public const int TeamIsNotPublic = 3011;

    [ErrorText("Team join request for player with id \"{0}\" to team with id \"{1}\" not found.",
        "\"{0}\" kimlikli oyuncunun \"{1}\" kimlikli takıma katılma isteği bulunamadı.")]
    public const int TeamJoinRequestNotFound = 3012;

    /// <summary>
    /// Three arguments are needed: player id, team id, and what the help was requested for.
    /// Formatting with only two makes string.Format throw a FormatException.
    /// </summary>
    [ErrorText("Player with id \"{0}\" has an active team help request in team with id \"{1}\" for \"{2}\".",
        "\"{0}\" kimlikli oyuncunun \"{1}\" kimlikli takımda \"{2}\" için etkin bir yardım isteği var.")]
    public const int PlayerHasActiveTeamHelpRequest = 3013;

    [ErrorText("Player with id \"{0}\" of team with id \"{1}\" can't help themselves.",
        "\"{1}\" kimlikli takımın \"{0}\" kimlikli oyuncusu kendine yardım edemez.")]
    public const int CantTeamHelpSelf = 3014;

    [ErrorText("Player with id \"{0}\" of team with id \"{1}\" can't help player with id \"{2}\" twice.",
        "\"{1}\" kimlikli takımın \"{0}\" kimlikli oyuncusu \"{2}\" kimlikli oyuncuya iki kez yardım edemez.")]
    public const int CantTeamHelpTwice = 3015;

    [ErrorText("Team help request with id \"{0}\" for team with id \"{1}\" is already fulfilled.",
        "\"{1}\" kimlikli takımın \"{0}\" kimlikli yardım isteği zaten karşılandı.")]
    public const int TeamHelpAlreadyFulfilled = 3016;

    /// <summary>
    /// The action is the third argument although it stands before the team id in the English
    /// sentence. Passing the values in reading order would put the action where the team id
    /// belongs.
    /// </summary>
    [ErrorText("Player with id \"{0}\" is not authorized to perform {2} action on team with id \"{1}\".",
        "\"{0}\" kimlikli oyuncunun \"{1}\" kimlikli takımda {2} işlemini yapma yetkisi yok.")]
    public const int TeamMemberNotAuthorized = 3017;

    [ErrorText("Player with id \"{0}\" of team with id \"{1}\" can't administrate themselves.",
        "\"{1}\" kimlikli takımın \"{0}\" kimlikli oyuncusu kendini yönetemez.")]
    public const int CantAdministrateSelf = 3018;

    [ErrorText("Failed to assign a new admin for team with id \"{0}\".", "\"{0}\" kimlikli takıma yeni bir yönetici atanamadı.")]
    public const int NewAdminAssignmentFailed = 3019;

    /// <summary>
    /// The player's level is {1} and the team's requirement is {2}, so swapping them would produce
    /// a message that contradicts itself.
    /// </summary>
    [ErrorText("Player with id \"{0}\" has level {1} which is too low for team requirements: {2}.",
        "\"{0}\" kimlikli oyuncunun seviyesi ({1}) takımın istediğinden düşük: {2}.")]
    public const int PlayerLevelTooLowForTeam = 3020;

    [ErrorText("Invalid team name length: {0}.", "Geçersiz takım adı uzunluğu: {0}.")]
    public const int InvalidTeamNameLength = 3021;

    /// <summary>
    /// The limit comes first and the team id second, unlike the other team codes that take a team
    /// id along with a player id or request id. The text says co-leader where the constant says
    /// moderator.
    /// </summary>
    [ErrorText("Team co-leader limit reached: {0} for team with id \"{1}\".",
        "Takım yardımcı lider limiti aşıldı: \"{1}\" kimlikli takım için {0}.")]
    public const int TeamModeratorLimitReached = 3022;

    [ErrorText("Failed to claim team help for player with id \"{0}\"", "\"{0}\" kimlikli oyuncu için takım yardımı alınamadı")]
    public const int ClaimTeamHelpFailed = 3023;

    /// <summary>
    /// Inbox claims are numbered inside the team range, so a check on the thousands digit alone
    /// would treat this failure as a team error.
    /// </summary>
    [ErrorText("Failed to claim inbox item for player with id \"{0}\"",
        "\"{0}\" kimlikli oyuncu için gelen kutusu öğesi alınamadı")]
    public const int ClaimInboxFailed = 3024;

    [ErrorText("Failed to generate unique short ID for team creation for player with id \"{0}\".",
        "\"{0}\" kimlikli oyuncunun kuracağı takım için benzersiz kısa kimlik üretilemedi.")]
    public const int TeamShortIdGenerationFailed = 3025;

    [ErrorText("Players of this generation cannot join or create teams.",
        "Bu nesildeki oyuncular takım kuramaz veya takıma katılamaz.")]
    public const int TeamJoinGenerationRestricted = 3026;

    [ErrorText("Leaderboard type mismatch: {0}.", "Sıralama türü uyuşmuyor: {0}.")]
    public const int LeaderboardTypeMismatch = 6000;

    /// <summary>
    /// The direction matters: {0} is the player who sent the request and {1} the one who received
    /// it. Code 7003 uses the same order for a request that already exists.
    /// </summary>
    [ErrorText("Friend request not found from player with id {0} to player with id {1}.",
        "{0} kimlikli oyuncudan {1} kimlikli oyuncuya arkadaşlık isteği bulunamadı.")]
    public const int FriendRequestNotFound = 7000;

    [ErrorText("Player with id {0} is already friends with player with id {1}.",
        "{0} kimlikli oyuncu {1} kimlikli oyuncuyla zaten arkadaş.")]
    public const int PlayersAlreadyFriends = 7001;

    [ErrorText("Player with id {0} is not friends with player with id {1}.",
        "{0} kimlikli oyuncu {1} kimlikli oyuncuyla arkadaş değil.")]
    public const int PlayersAreNotFriends = 7002;

    [ErrorText("Friend request already exists from player with id {0} to player with id {1}.",
        "{0} kimlikli oyuncudan {1} kimlikli oyuncuya zaten bir arkadaşlık isteği var.")]
    public const int PendingFriendRequest = 7003;

    [ErrorText("Player with id {0} has too many friends: {1}.", "{0} kimlikli oyuncunun çok fazla arkadaşı var: {1}.")]
    public const int PlayerHasTooManyFriends = 7004;

    [ErrorText("Friendship {0} -> {1} was blocked previously.", "{0} -> {1} arkadaşlığı daha önce engellendi.")]
    public const int FriendRequestBlocked = 7005;

    /// <summary>
    /// Takes four values: the two ends of the friendship, the state found and the state expected.
    /// It is the only friendship text here with a {3}.
    /// </summary>
    [ErrorText("Friendship {0} -> {1} has invalid state {2}, expected {3}",
        "{0} -> {1} arkadaşlığının durumu geçersiz: {2}, beklenen {3}")]
    public const int FriendConnectionInvalidState = 7006;

    /// <summary>
    /// The acting player is passed separately as {2}, because the two ids of the friendship do not
    /// tell which side attempted the operation.
    /// </summary>
    [ErrorText("Friendship {0} -> {1} does not allow operation by player with id {2}",
        "{0} -> {1} arkadaşlığı {2} kimlikli oyuncunun işlemine izin vermiyor")]
    public const int FriendOperationNotAllowed = 7007;

    [ErrorText("Cannot send a friend request to yourself.", "Kendinize arkadaşlık isteği gönderemezsiniz.")]
    public const int CantSendFriendRequestToSelf = 7008;

    [ErrorText("Cannot send a friend request to a player of a higher generation. ({0} -> {1})",
        "Daha yüksek nesildeki bir oyuncuya arkadaşlık isteği gönderilemez. ({0} -> {1})")]
    public const int FriendRequestGenerationRestricted = 7009;

    /// <summary>
    /// The value put into {0} becomes part of the message, so whatever the caller passes there is
    /// visible to whoever reads the error.
    /// </summary>
    [ErrorText("Profanity detected: {0}.", "Uygunsuz ifade algılandı: {0}.")]
    public const int ProfanityDetected = 9000;

    [ErrorText("Either GraphUrl or FacebookUserId must be provided.", "GraphUrl veya FacebookUserId belirtilmelidir.")]
    public const int InvalidFacebookProfileRequest = 9001;
}
