/*
 * Gives the errors shared by game and server their numbers, and turns a number back into a
 * localized text or the name of its constant. An error is a public const int carrying an ErrorText
 * attribute. The static constructor collects these fields by reflection, refuses repeated numbers
 * and absent texts, and then fills CodeToName and Messages. GetMessage and GetExceptionName only
 * read those tables and have fallbacks for unknown codes. Adding an error takes one annotated
 * constant, with no separate list to update.
 */
using System.Reflection;

namespace ZarederIdeve.Contracts.Errors;

/// <summary>The error codes that game and server share, grouped by thousands.</summary>
public static class GameExceptions
{
    /// <summary>
    /// GetMessage indexes the texts with this key as its last resort, so the texts of a code must
    /// contain an entry for it. Being a string, the constant is left out of the error codes by the
    /// type filter in the static constructor.
    /// </summary>
    public const string DefaultLanguage = "en";

    /// <summary>
    /// Success is -1, not 0. An int left at its default value therefore reads as UnknownError, and
    /// code that tests for success must compare with this constant rather than with zero.
    /// </summary>
    [ErrorText("No error", "Hata yok")]
    public const int NoError = -1;

    /// <summary>
    /// GetMessage uses the texts of this code for any number it does not know. Without this entry,
    /// that fallback would itself throw a KeyNotFoundException.
    /// </summary>
    [ErrorText("Unknown error", "Bilinmeyen hata")]
    public const int UnknownError = 0;

    [ErrorText("Not implemented", "Henüz desteklenmiyor")]
    public const int NotImplemented = 1;

    /// <summary>
    /// Placeholders such as {0} follow the string.Format syntax. The lookup methods below return
    /// the text unformatted, so the caller supplies the values.
    /// </summary>
    [ErrorText("Test error ({0}) occurred.", "Test hatası ({0}) oluştu.")]
    public const int TestError = 2;

    [ErrorText("Invalid token.", "Geçersiz belirteç.")]
    public const int InvalidToken = 1000;

    [ErrorText("Invalid device ID.", "Geçersiz cihaz kimliği.")]
    public const int InvalidDeviceId = 1001;

    /// <summary>
    /// Concerns a player id absent from the context of the request, not a player absent from
    /// storage; the latter is 2000. Code 1005 is the same case for the device id.
    /// </summary>
    [ErrorText("Player ID not found in context.", "Bağlamda oyuncu kimliği bulunamadı.")]
    public const int IdFromContextNotFound = 1002;

    [ErrorText("Firebase service account not found.", "Firebase hizmet hesabı bulunamadı.")]
    public const int FirebaseServiceAccountNotFound = 1003;

    [ErrorText("Slack alert failed: {0}", "Slack uyarısı gönderilemedi: {0}")]
    public const int SlackAlertFailed = 1004;

    [ErrorText("Device ID not found in context.", "Bağlamda cihaz kimliği bulunamadı.")]
    public const int DeviceIdFromContextNotFound = 1005;

    [ErrorText("You may only perform this action on your own account.", "Bu işlemi yalnızca kendi hesabınızda yapabilirsiniz.")]
    public const int NotAccountOwner = 1006;

    [ErrorText("You're doing that too often. Please slow down and try again shortly.",
        "Bunu çok sık yapıyorsunuz. Lütfen biraz bekleyip tekrar deneyin.")]
    public const int RateLimitExceeded = 1007;

    [ErrorText("Player with id \"{0}\" not found.", "\"{0}\" kimlikli oyuncu bulunamadı.")]
    public const int PlayerWithIdNotFound = 2000;

    [ErrorText("Player with short id \"{0}\" not found.", "\"{0}\" kısa kimlikli oyuncu bulunamadı.")]
    public const int PlayerWithShortIdNotFound = 2001;

    [ErrorText("Player with username \"{0}\" not found.", "\"{0}\" kullanıcı adlı oyuncu bulunamadı.")]
    public const int PlayerWithUsernameNotFound = 2002;

    /// <summary>
    /// Arguments are the device id, then the player id. For "d7" and "p1" the English text mentions
    /// d7 first and the Turkish text p1 first, because only the placeholders are reordered, not the
    /// arguments.
    /// </summary>
    [ErrorText("Device with id \"{0}\" not found for player with id \"{1}\".",
        "\"{1}\" kimlikli oyuncu için \"{0}\" kimlikli cihaz bulunamadı.")]
    public const int PlayerDeviceWithIdNotFound = 2003;

    [ErrorText("No players found.", "Oyuncu bulunamadı.")]
    public const int NoPlayersFound = 2004;

    [ErrorText("Invalid player username length: {0}.", "Geçersiz kullanıcı adı uzunluğu: {0}.")]
    public const int InvalidPlayerUsernameLength = 2005;

    /// <summary>
    /// {1} names the field whose unique key collided, which tells the reader which value is already
    /// taken. The player id alone would not show that.
    /// </summary>
    [ErrorText("Failed to save player with id {0} due to MongoDB key conflict on field: {1}.",
        "{0} kimlikli oyuncu, {1} alanındaki MongoDB anahtar çakışması nedeniyle kaydedilemedi.")]
    public const int PlayerSaveConflict = 2006;

    [ErrorText("Player with provider \"{0}\" and UID \"{1}\" not found.",
        "Sağlayıcısı \"{0}\" ve UID'si \"{1}\" olan oyuncu bulunamadı.")]
    public const int PlayerWithProviderUidNotFound = 2007;

    /// <summary>
    /// From here the numbers jump from the 2000s to 12000. Position in the class has no effect,
    /// since codes are looked up by value; only uniqueness matters.
    /// </summary>
    [ErrorText("Job scheduler error: {0}", "Görev zamanlayıcı hatası: {0}")]
    public const int JobSchedulerError = 12000;

    [ErrorText("News feed item with id \"{0}\" has already been processed", "\"{0}\" kimlikli haber zaten işlendi")]
    public const int NewsFeedItemAlreadyProcessed = 13000;

    [ErrorText("Event instance with id \"{0}\" not found.", "\"{0}\" kimlikli etkinlik bulunamadı.")]
    public const int EventInstanceWithIdNotFound = 14000;

    [ErrorText("Event instance \"{0}\" is not currently open.", "\"{0}\" etkinliği şu anda açık değil.")]
    public const int EventWindowClosed = 14001;

    /// <summary>
    /// Behaviors are identified by event type and game together, so both are arguments: the type is
    /// {0} and the game is {1}. The Turkish text mentions the game first.
    /// </summary>
    [ErrorText("No event behavior is registered for event type \"{0}\" in game \"{1}\".",
        "\"{1}\" oyununda \"{0}\" etkinlik türü için kayıtlı bir davranış yok.")]
    public const int EventBehaviorNotFound = 14002;

    /// <summary>
    /// Applies when all the requested steps were claimed before. A step that the event does not
    /// define is a different failure, 14005.
    /// </summary>
    [ErrorText("The requested step rewards for event instance \"{0}\" have all already been claimed.",
        "\"{0}\" etkinliği için istenen adım ödüllerinin tümü zaten alındı.")]
    public const int EventStepsAlreadyClaimed = 14003;

    [ErrorText("Event instance \"{0}\" has already been finalized by this player.",
        "\"{0}\" etkinliği bu oyuncu tarafından zaten tamamlandı.")]
    public const int EventAlreadyFinalized = 14004;

    /// <summary>
    /// The event id is {0} and the steps are {1}, although the steps come first in both sentences.
    /// Passing them in reading order would exchange the two.
    /// </summary>
    [ErrorText("The requested steps ({1}) are not milestones event instance \"{0}\" defines.",
        "İstenen adımlar ({1}) \"{0}\" etkinliğinin aşamaları arasında yok.")]
    public const int EventInvalidSteps = 14005;

    [ErrorText("Invalid payload for event instance \"{0}\": {1}", "\"{0}\" etkinliği için geçersiz veri: {1}")]
    public const int EventInvalidPayload = 14006;

    [ErrorText("Event instance \"{0}\" has no lobbies.", "\"{0}\" etkinliğinin lobisi yok.")]
    public const int EventLobbiesNotEnabled = 14007;

    /// <summary>
    /// Differs from 14007: there the event has no lobbies at all, while here lobbies exist but the
    /// event type provides nothing to score them with.
    /// </summary>
    [ErrorText("Event type \"{0}\" in game \"{1}\" has lobbies but supplies no lobby scorer.",
        "\"{1}\" oyunundaki \"{0}\" etkinlik türünün lobileri var ancak puanlayıcısı yok.")]
    public const int EventLobbyScorerNotFound = 14008;

    [ErrorText("Event lobby with id \"{0}\" not found.", "\"{0}\" kimlikli etkinlik lobisi bulunamadı.")]
    public const int EventLobbyWithIdNotFound = 14009;

    [ErrorText("Event lobby \"{0}\" has already finished.", "\"{0}\" etkinlik lobisi zaten sona erdi.")]
    public const int EventLobbyAlreadyFinished = 14010;

    [ErrorText("Firebase auth user with id \"{0}\" not found.", "\"{0}\" kimlikli Firebase kullanıcısı bulunamadı.")]
    public const int FirebaseAuthUserNotFound = 15000;

    [ErrorText("Provider \"{0}\" not linked for Firebase user \"{1}\".",
        "\"{0}\" sağlayıcısı \"{1}\" Firebase kullanıcısına bağlı değil.")]
    public const int FirebaseProviderNotLinked = 15001;

    /// <summary>
    /// The text describes a failed unlink, although the constant speaks of an import. Logs that
    /// show the name from GetExceptionName should be read with that in mind. {2} carries the cause.
    /// </summary>
    [ErrorText("Failed to unlink provider \"{0}\" for Firebase user \"{1}\": {2}",
        "\"{1}\" Firebase kullanıcısının \"{0}\" sağlayıcısıyla bağlantısı kaldırılamadı: {2}")]
    public const int FirebaseImportFailed = 15002;

    [ErrorText("Firebase is not configured for game \"{0}\".", "Firebase \"{0}\" oyunu için yapılandırılmamış.")]
    public const int FirebaseGameNotConfigured = 15003;

    [ErrorText("Player credential minting is not allowed.", "Oyuncu kimlik bilgisi üretmeye izin verilmiyor.")]
    public const int CredentialMintNotAllowed = 15004;

    [ErrorText("Target Firebase ID token is invalid.", "Hedef Firebase kimlik belirteci geçersiz.")]
    public const int TargetIdTokenInvalid = 15005;

    [ErrorText("Device recovery is no longer available; reconnect.", "Cihaz kurtarma artık kullanılamıyor; yeniden bağlanın.")]
    public const int DeviceRecoveryWithdrawn = 15006;

    /// <summary>
    /// The AuthTransfer codes tell the two accounts apart: the source is the one being linked from,
    /// the target the one being linked to. This code and the next report which of them is absent.
    /// </summary>
    [ErrorText("The account being linked from was not found.", "Bağlantının alınacağı hesap bulunamadı.")]
    public const int AuthTransferSourceNotFound = 15007;

    [ErrorText("The account being linked to was not found.", "Bağlanılacak hesap bulunamadı.")]
    public const int AuthTransferTargetNotFound = 15008;

    /// <summary>
    /// Concerns a second sign-in of the same kind on one account, so it is a conflict of provider
    /// kind rather than an absent account as in 15007 and 15008.
    /// </summary>
    [ErrorText("This account is already linked to another sign-in of the same kind.",
        "Bu hesap zaten aynı türden başka bir girişe bağlı.")]
    public const int AuthTransferProviderConflict = 15009;

    [ErrorText("The account being linked from does not have that sign-in.", "Bağlantının alınacağı hesapta bu giriş yok.")]
    public const int AuthTransferSourceProviderMissing = 15010;

    [ErrorText("A sign-in provider must be specified.", "Bir giriş sağlayıcısı belirtilmelidir.")]
    public const int AuthProviderIdInvalid = 15011;

    /// <summary>
    /// The player is asked to update the game, as with 18000, but the constant points to a session
    /// requirement. The codes stay distinct so that a client can tell the two situations apart even
    /// though the advice is alike.
    /// </summary>
    [ErrorText("This needs an up-to-date app. Please update the game.",
        "Bunun için güncel bir uygulama gerekiyor. Lütfen oyunu güncelleyin.")]
    public const int IdentitySessionRequired = 15012;

    [ErrorText("Sign-in could not be verified. Please try again.", "Giriş doğrulanamadı. Lütfen tekrar deneyin.")]
    public const int ProviderCredentialInvalid = 15013;

    /// <summary>
    /// A temporary condition in which the sign-in has not been judged at all. Code 15013 instead
    /// means that verification was not passed, so the two should not be merged into one response.
    /// </summary>
    [ErrorText("Sign-in is temporarily unavailable. Please try again in a moment.",
        "Giriş şu anda kullanılamıyor. Lütfen biraz sonra tekrar deneyin.")]
    public const int ProviderVerificationUnavailable = 15014;

    [ErrorText("This sign-in method is not available.", "Bu giriş yöntemi kullanılamıyor.")]
    public const int ProviderNotConfigured = 15015;

    /// <summary>
    /// The constant speaks of an offer that was not found, but it belongs to sign-in and not to the
    /// purchase offers in the 17000s. The player is told that the sign-in expired and has to start
    /// again.
    /// </summary>
    [ErrorText("This sign-in has expired. Please sign in again.", "Bu girişin süresi doldu. Lütfen yeniden giriş yapın.")]
    public const int IdentityOfferNotFound = 15016;

    [ErrorText("This sign-in flow is no longer available. Please update the game.",
        "Bu giriş akışı artık kullanılamıyor. Lütfen oyunu güncelleyin.")]
    public const int LegacyAuthFlowDisabled = 15017;

    [ErrorText("There is no account switch to finish.", "Tamamlanacak bir hesap değişikliği yok.")]
    public const int AccountSwitchNotFound = 15018;

    [ErrorText("This tool is only available in development.", "Bu araç yalnızca geliştirme ortamında kullanılabilir.")]
    public const int IdentityToolNotAllowed = 15019;

    /// <summary>
    /// Tells the player where to go instead of reporting a fault, and takes no arguments, so the
    /// text can be shown as it is.
    /// </summary>
    [ErrorText("Account deletion is handled by our support team. Please contact support.",
        "Hesap silme işlemini destek ekibimiz yapar. Lütfen destekle iletişime geçin.")]
    public const int AccountDeletionBySupport = 15020;

    [ErrorText("No player-progress behavior is registered for game \"{0}\".",
        "\"{0}\" oyunu için kayıtlı bir ilerleme davranışı yok.")]
    public const int PlayerProgressBehaviorNotFound = 16000;

    [ErrorText("Progress report rejected: {0}", "İlerleme bildirimi reddedildi: {0}")]
    public const int PlayerProgressRejected = 16001;

    [ErrorText("Offer instance with id \"{0}\" not found", "\"{0}\" kimlikli teklif bulunamadı")]
    public const int OfferInstanceNotFound = 17000;

    [ErrorText("Invalid offer instance: {0}", "Geçersiz teklif: {0}")]
    public const int InvalidOfferInstance = 17001;

    [ErrorText("Invalid offer progress update: {0}", "Geçersiz teklif ilerlemesi: {0}")]
    public const int InvalidOfferProgressUpdate = 17002;

    [ErrorText("Offer instance \"{0}\" has expired", "\"{0}\" teklifinin süresi doldu")]
    public const int OfferInstanceExpired = 17003;

    [ErrorText("Invalid offer purchase request: {0}", "Geçersiz teklif satın alma isteği: {0}")]
    public const int InvalidOfferPurchaseRequest = 17004;

    /// <summary>
    /// The counterpart of 17003: together they cover an offer used before its start and after its
    /// end, while 17000 means that no such offer instance exists.
    /// </summary>
    [ErrorText("Offer instance \"{0}\" has not started yet", "\"{0}\" teklifi henüz başlamadı")]
    public const int OfferInstanceNotStarted = 17005;

    [ErrorText("Invalid offer package for instance \"{0}\"", "\"{0}\" teklifi için geçersiz paket")]
    public const int OfferInvalidPackage = 17007;

    /// <summary>
    /// Narrower than 17007: the package is rejected because it belongs to a pricing rung other than
    /// the player's. Both take only the offer instance id.
    /// </summary>
    [ErrorText("Offer package does not match the player's pricing rung for instance \"{0}\"",
        "Teklif paketi, \"{0}\" teklifinde oyuncunun fiyat basamağıyla uyuşmuyor")]
    public const int OfferPricingRungMismatch = 17008;

    /// <summary>
    /// One code covers two defects of an offer definition: no placements at all, or a placement
    /// whose addressable is empty. {0} is the definition id here, not an instance id as in the
    /// codes just before.
    /// </summary>
    [ErrorText("Offer definition \"{0}\" has no placements or a placement with an empty addressable",
        "\"{0}\" teklif tanımının yerleşimi yok veya bir yerleşiminin adresi boş")]
    public const int OfferPlacementIncomplete = 17009;

    [ErrorText("Offer definition \"{0}\" is not a Basic bundle but carries pricing-level stamped packages",
        "\"{0}\" teklif tanımı Basic paket değil ancak fiyat seviyesi damgalı paketler içeriyor")]
    public const int OfferBundleTypePricingConflict = 17010;

    /// <summary>
    /// Refers to the game version as a whole and has no placeholders, so it can be displayed
    /// without formatting.
    /// </summary>
    [ErrorText("A newer version of the game is required. Please update the game.",
        "Oyunun daha yeni bir sürümü gerekiyor. Lütfen oyunu güncelleyin.")]
    public const int ClientUpdateRequired = 18000;

    [ErrorText("Team with id \"{0}\" not found.", "\"{0}\" kimlikli takım bulunamadı.")]
    public const int TeamWithIdNotFound = 3000;

    [ErrorText("Team with short id \"{0}\" not found.", "\"{0}\" kısa kimlikli takım bulunamadı.")]
    public const int TeamWithShortIdNotFound = 3001;

    [ErrorText("Team feed item with id \"{0}\" not found.", "\"{0}\" kimlikli takım akışı öğesi bulunamadı.")]
    public const int TeamFeedWithIdNotFound = 3002;

    [ErrorText("Team help request with id \"{0}\" for team with id \"{1}\" not found.",
        "\"{1}\" kimlikli takım için \"{0}\" kimlikli yardım isteği bulunamadı.")]
    public const int TeamHelpRequestWithIdNotFound = 3003;

    [ErrorText("Team with id \"{0}\" is full.", "\"{0}\" kimlikli takım dolu.")]
    public const int TeamIsFull = 3004;

    /// <summary>
    /// Only the player id is passed. Code 3006 answers the narrower question of membership in one
    /// given team and takes two ids.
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

    [ErrorText("Can't process join request for open team with id \"{0}\".",
        "\"{0}\" kimlikli açık takım için katılma isteği işlenemez.")]
    public const int CantProcessJoinRequestForPublicTeam = 3010;

    [ErrorText("Team with id \"{0}\" is not open.", "\"{0}\" kimlikli takım açık değil.")]
    public const int TeamIsNotPublic = 3011;

    [ErrorText("Team join request for player with id \"{0}\" to team with id \"{1}\" not found.",
        "\"{0}\" kimlikli oyuncunun \"{1}\" kimlikli takıma katılma isteği bulunamadı.")]
    public const int TeamJoinRequestNotFound = 3012;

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
    /// Arguments are player id, team id and action, in that order, although the action is named
    /// before the team in English. With "p1", "t1" and "kick" the text reads: Player with id "p1"
    /// is not authorized to perform kick action on team with id "t1".
    /// </summary>
    [ErrorText("Player with id \"{0}\" is not authorized to perform {2} action on team with id \"{1}\".",
        "\"{0}\" kimlikli oyuncunun \"{1}\" kimlikli takımda {2} işlemini yapma yetkisi yok.")]
    public const int TeamMemberNotAuthorized = 3017;

    [ErrorText("Player with id \"{0}\" of team with id \"{1}\" can't administrate themselves.",
        "\"{1}\" kimlikli takımın \"{0}\" kimlikli oyuncusu kendini yönetemez.")]
    public const int CantAdministrateSelf = 3018;

    [ErrorText("Failed to assign a new admin for team with id \"{0}\".", "\"{0}\" kimlikli takıma yeni bir yönetici atanamadı.")]
    public const int NewAdminAssignmentFailed = 3019;

    [ErrorText("Player with id \"{0}\" has level {1} which is too low for team requirements: {2}.",
        "\"{0}\" kimlikli oyuncunun seviyesi ({1}) takımın istediğinden düşük: {2}.")]
    public const int PlayerLevelTooLowForTeam = 3020;

    [ErrorText("Invalid team name length: {0}.", "Geçersiz takım adı uzunluğu: {0}.")]
    public const int InvalidTeamNameLength = 3021;

    [ErrorText("Team co-leader limit reached: {0} for team with id \"{1}\".",
        "Takım yardımcı lider limiti aşıldı: \"{1}\" kimlikli takım için {0}.")]
    public const int TeamModeratorLimitReached = 3022;

    [ErrorText("Failed to claim team help for player with id \"{0}\"", "\"{0}\" kimlikli oyuncu için takım yardımı alınamadı")]
    public const int ClaimTeamHelpFailed = 3023;

    [ErrorText("Failed to claim inbox item for player with id \"{0}\"",
        "\"{0}\" kimlikli oyuncu için gelen kutusu öğesi alınamadı")]
    public const int ClaimInboxFailed = 3024;

    [ErrorText("Failed to generate unique short ID for team creation for player with id \"{0}\".",
        "\"{0}\" kimlikli oyuncunun kuracağı takım için benzersiz kısa kimlik üretilemedi.")]
    public const int TeamShortIdGenerationFailed = 3025;

    /// <summary>
    /// The restriction covers both joining and creating, so one code serves both operations and no
    /// team id is needed.
    /// </summary>
    [ErrorText("Players of this generation cannot join or create teams.",
        "Bu nesildeki oyuncular takım kuramaz veya takıma katılamaz.")]
    public const int TeamJoinGenerationRestricted = 3026;

    [ErrorText("Leaderboard type mismatch: {0}.", "Sıralama türü uyuşmuyor: {0}.")]
    public const int LeaderboardTypeMismatch = 6000;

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
    /// {2} is the state found and {3} the state expected. All four values must be supplied, since
    /// string.Format throws when an index has no argument.
    /// </summary>
    [ErrorText("Friendship {0} -> {1} has invalid state {2}, expected {3}",
        "{0} -> {1} arkadaşlığının durumu geçersiz: {2}, beklenen {3}")]
    public const int FriendConnectionInvalidState = 7006;

    [ErrorText("Friendship {0} -> {1} does not allow operation by player with id {2}",
        "{0} -> {1} arkadaşlığı {2} kimlikli oyuncunun işlemine izin vermiyor")]
    public const int FriendOperationNotAllowed = 7007;

    [ErrorText("Cannot send a friend request to yourself.", "Kendinize arkadaşlık isteği gönderemezsiniz.")]
    public const int CantSendFriendRequestToSelf = 7008;

    /// <summary>
    /// The ids or values in parentheses run from sender to receiver, the same direction as in the
    /// request codes above.
    /// </summary>
    [ErrorText("Cannot send a friend request to a player of a higher generation. ({0} -> {1})",
        "Daha yüksek nesildeki bir oyuncuya arkadaşlık isteği gönderilemez. ({0} -> {1})")]
    public const int FriendRequestGenerationRestricted = 7009;

    [ErrorText("Profanity detected: {0}.", "Uygunsuz ifade algılandı: {0}.")]
    public const int ProfanityDetected = 9000;

    [ErrorText("Either GraphUrl or FacebookUserId must be provided.", "GraphUrl veya FacebookUserId belirtilmelidir.")]
    public const int InvalidFacebookProfileRequest = 9001;

    /// <summary>
    /// Runs once, before the first use of a static member such as Messages or GetMessage. Reading a
    /// constant does not trigger it, because the compiler copies its value into the caller. If a
    /// check below throws, callers see a TypeInitializationException wrapping the
    /// InvalidOperationException, and later uses of the tables in that process fail too.
    /// </summary>
    static GameExceptions()
    {
        // A const is a static literal field, so these flags find it; IsLiteral and the int test
        // drop everything else, including the string DefaultLanguage. GetValue takes null because
        // a static field has no instance. Text is null when a constant has no ErrorText, which is
        // checked further down. A private or non-int constant would be skipped silently.
        var codes = typeof(GameExceptions).GetFields(BindingFlags.Public | BindingFlags.Static)
            .Where(field => field.IsLiteral && field.FieldType == typeof(int))
            .Select(field => (field.Name, Code: (int)field.GetValue(null)!, Text: field.GetCustomAttribute<ErrorTextAttribute>()))
            .ToList();

        // Groups the constant names by number and keeps groups with more than one name. If
        // TeamIsFull and a constant Foo both had 3004, the line would read: Error code 3004 is
        // used by multiple constants: TeamIsFull, Foo.
        var duplicates = codes.GroupBy(each => each.Code, each => each.Name).Where(names => names.Count() > 1)
            .Select(names => $"Error code {names.Key} is used by multiple constants: {string.Join(", ", names)}").ToList();
        // Must come before the dictionaries are built: ToDictionary also throws on a repeated key,
        // but it would stop at the first one and not name the constants involved. Here all
        // conflicts are reported together.
        if (duplicates.Count > 0)
            throw new InvalidOperationException("Duplicate error codes found:\n" + string.Join('\n', duplicates));

        // Lists numbers rather than names. The list is complete only for absent attributes; the
        // content of an attribute that is present is not examined.
        var missing = codes.Where(each => each.Text == null).Select(each => each.Code).ToList();
        // Guards the Text! below, which would otherwise end in a NullReferenceException without
        // telling which code lacks its text.
        if (missing.Count > 0)
            throw new InvalidOperationException("Missing messages for error codes: " + string.Join(", ", missing));

        // Both tables are built from the same list, so they hold exactly the same codes. Their
        // setters do not exist outside this constructor, which keeps the references fixed
        // afterwards.
        CodeToName = codes.ToDictionary(each => each.Code, each => each.Name);
        Messages = codes.ToDictionary(each => each.Code, each => each.Text!.ByLanguage);
    }

    /// <summary>By code, then by language.</summary>
    public static IReadOnlyDictionary<int, IReadOnlyDictionary<string, string>> Messages { get; }

    /// <summary>
    /// Maps a number to the constant's identifier, for example 3004 to TeamIsFull. Renaming a
    /// constant therefore changes what GetExceptionName returns, even when its number stays the
    /// same.
    /// </summary>
    public static IReadOnlyDictionary<int, string> CodeToName { get; }

    /// <summary>
    /// Shortcut for callers without a language; it shares both fallbacks of the overload below.
    /// </summary>
    public static string GetMessage(int code) => GetMessage(DefaultLanguage, code);

    /// <summary>
    /// Falls back twice, first on the code and then on the language, and returns the text with its
    /// placeholders unfilled. Code 3004 in a language without a text gives the English sentence,
    /// still containing {0}.
    /// </summary>
    public static string GetMessage(string language, int code)
    {
        // An unknown number such as 999 gets the UnknownError texts, so the caller cannot tell
        // from the message that the code was not registered. GetExceptionName does make that
        // visible.
        var texts = Messages.GetValueOrDefault(code) ?? Messages[UnknownError];
        // The language fallback also applies after the code fallback, so an unknown code in an
        // unknown language yields the UnknownError text in the default language.
        return texts.GetValueOrDefault(language) ?? texts[DefaultLanguage];
    }

    /// <summary>
    /// Returns a fixed string for an unregistered number, which differs from the name UnknownError
    /// that belongs to code 0. So 0 gives UnknownError, while 999 gives UnknownGameExceptionCode.
    /// </summary>
    public static string GetExceptionName(int code) => CodeToName.GetValueOrDefault(code, "UnknownGameExceptionCode");
}
