/*
 * Defines the error codes for jobs (12000), news (13000) and events (from 14000), each with an
 * English and a Turkish text. GameException fills the placeholders by position, so the order of
 * the arguments at the throw site has to match the numbers in the text. Both languages share one
 * argument list, which is why a number must mean the same thing in each.
 */
namespace ZarederIdeve.Contracts.Errors;

// Jobs, news and events.
public static partial class GameExceptions
{
    [ErrorText("Job scheduler error: {0}", "Görev zamanlayıcı hatası: {0}")]
    public const int JobSchedulerError = 12000;

    [ErrorText("News feed item with id \"{0}\" has already been processed", "\"{0}\" kimlikli haber zaten işlendi")]
    public const int NewsFeedItemAlreadyProcessed = 13000;

    [ErrorText("Event instance with id \"{0}\" not found.", "\"{0}\" kimlikli etkinlik bulunamadı.")]
    public const int EventInstanceWithIdNotFound = 14000;

    [ErrorText("Event instance \"{0}\" is not currently open.", "\"{0}\" etkinliği şu anda açık değil.")]
    public const int EventWindowClosed = 14001;

    /// <summary>
    /// Takes the event type first and the game second. The Turkish sentence names the game first,
    /// so its numbers appear in reverse while the arguments keep their order.
    /// </summary>
    [ErrorText("No event behavior is registered for event type \"{0}\" in game \"{1}\".",
        "\"{1}\" oyununda \"{0}\" etkinlik türü için kayıtlı bir davranış yok.")]
    public const int EventBehaviorNotFound = 14002;

    [ErrorText("The requested step rewards for event instance \"{0}\" have all already been claimed.",
        "\"{0}\" etkinliği için istenen adım ödüllerinin tümü zaten alındı.")]
    public const int EventStepsAlreadyClaimed = 14003;

    [ErrorText("Event instance \"{0}\" has already been finalized by this player.",
        "\"{0}\" etkinliği bu oyuncu tarafından zaten tamamlandı.")]
    public const int EventAlreadyFinalized = 14004;

    /// <summary>
    /// The instance id is still argument 0, though English mentions the steps first. Pass the steps
    /// as one joined text such as "3, 5", since formatting an array would print its type name.
    /// </summary>
    [ErrorText("The requested steps ({1}) are not milestones event instance \"{0}\" defines.",
        "İstenen adımlar ({1}) \"{0}\" etkinliğinin aşamaları arasında yok.")]
    public const int EventInvalidSteps = 14005;

    [ErrorText("Invalid payload for event instance \"{0}\": {1}", "\"{0}\" etkinliği için geçersiz veri: {1}")]
    public const int EventInvalidPayload = 14006;

    [ErrorText("Event instance \"{0}\" has no lobbies.", "\"{0}\" etkinliğinin lobisi yok.")]
    public const int EventLobbiesNotEnabled = 14007;

    /// <summary>
    /// Same argument order as EventBehaviorNotFound: event type, then game.
    /// </summary>
    [ErrorText("Event type \"{0}\" in game \"{1}\" has lobbies but supplies no lobby scorer.",
        "\"{1}\" oyunundaki \"{0}\" etkinlik türünün lobileri var ancak puanlayıcısı yok.")]
    public const int EventLobbyScorerNotFound = 14008;

    [ErrorText("Event lobby with id \"{0}\" not found.", "\"{0}\" kimlikli etkinlik lobisi bulunamadı.")]
    public const int EventLobbyWithIdNotFound = 14009;

    [ErrorText("Event lobby \"{0}\" has already finished.", "\"{0}\" etkinlik lobisi zaten sona erdi.")]
    public const int EventLobbyAlreadyFinished = 14010;
}
