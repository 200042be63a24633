/*
 * Assigns codes and texts to failures of player progress (16000s), offers (17000s) and the
 * required client version (18000). The constants hold no logic: the static constructor of
 * GameExceptions gathers such fields by reflection into the tables that GetMessage and
 * GetExceptionName read. A new code therefore needs a number that no other constant uses and an
 * ErrorText with both an English and a Turkish text.
 */
namespace ZarederIdeve.Contracts.Errors;

// Progress, offers and the version of the game.
public static partial class GameExceptions
{
    [ErrorText("No player-progress behavior is registered for game \"{0}\".",
        "\"{0}\" oyunu için kayıtlı bir ilerleme davranışı yok.")]
    public const int PlayerProgressBehaviorNotFound = 16000;

    /// <summary>
    /// The reason for the rejection goes into {0}; the lookup returns the text with the placeholder
    /// still in it, so the caller has to fill it.
    /// </summary>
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

    [ErrorText("Offer instance \"{0}\" has not started yet", "\"{0}\" teklifi henüz başlamadı")]
    public const int OfferInstanceNotStarted = 17005;

    /// <summary>
    /// The numbers step from 17005 to 17007. A lookup of 17006 finds no entry and gets the
    /// UnknownError text.
    /// </summary>
    [ErrorText("Invalid offer package for instance \"{0}\"", "\"{0}\" teklifi için geçersiz paket")]
    public const int OfferInvalidPackage = 17007;

    [ErrorText("Offer package does not match the player's pricing rung for instance \"{0}\"",
        "Teklif paketi, \"{0}\" teklifinde oyuncunun fiyat basamağıyla uyuşmuyor")]
    public const int OfferPricingRungMismatch = 17008;

    [ErrorText("Offer definition \"{0}\" has no placements or a placement with an empty addressable",
        "\"{0}\" teklif tanımının yerleşimi yok veya bir yerleşiminin adresi boş")]
    public const int OfferPlacementIncomplete = 17009;

    [ErrorText("Offer definition \"{0}\" is not a Basic bundle but carries pricing-level stamped packages",
        "\"{0}\" teklif tanımı Basic paket değil ancak fiyat seviyesi damgalı paketler içeriyor")]
    public const int OfferBundleTypePricingConflict = 17010;

    [ErrorText("A newer version of the game is required. Please update the game.",
        "Oyunun daha yeni bir sürümü gerekiyor. Lütfen oyunu güncelleyin.")]
    public const int ClientUpdateRequired = 18000;
}
