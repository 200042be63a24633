/*
 * Defines the general codes from -1 to 2, those of requests from 1000 and those of players from
 * 2000. A text with placeholders needs its arguments in the order of their numbers; if one is
 * missing, GameException falls back to the unfilled text behind its name prefix. Thrown without
 * arguments, an error shows its text alone, without that prefix.
 */
namespace ZarederIdeve.Contracts.Errors;

// General errors, and those of requests and players.
public static partial class GameExceptions
{
    /// <summary>
    /// Success is -1 and not 0, so an int code that was never set reads as UnknownError rather than
    /// as no error.
    /// </summary>
    [ErrorText("No error", "Hata yok")]
    public const int NoError = -1;

    [ErrorText("Unknown error", "Bilinmeyen hata")]
    public const int UnknownError = 0;

    [ErrorText("Not implemented", "Henüz desteklenmiyor")]
    public const int NotImplemented = 1;

    [ErrorText("Test error ({0}) occurred.", "Test hatası ({0}) oluştu.")]
    public const int TestError = 2;

    [ErrorText("Invalid token.", "Geçersiz belirteç.")]
    public const int InvalidToken = 1000;

    [ErrorText("Invalid device ID.", "Geçersiz cihaz kimliği.")]
    public const int InvalidDeviceId = 1001;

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

    /// <summary>
    /// Has no placeholder, so a value passed to GameException.Create, such as a waiting time,
    /// reaches Exception.Data but not the sentence.
    /// </summary>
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
    /// Takes the device id first, then the player id; the Turkish text uses them the other way
    /// round.
    /// </summary>
    [ErrorText("Device with id \"{0}\" not found for player with id \"{1}\".",
        "\"{1}\" kimlikli oyuncu için \"{0}\" kimlikli cihaz bulunamadı.")]
    public const int PlayerDeviceWithIdNotFound = 2003;

    [ErrorText("No players found.", "Oyuncu bulunamadı.")]
    public const int NoPlayersFound = 2004;

    /// <summary>
    /// The argument is the length, not the name: 2 gives "Invalid player username length: 2." in
    /// English.
    /// </summary>
    [ErrorText("Invalid player username length: {0}.", "Geçersiz kullanıcı adı uzunluğu: {0}.")]
    public const int InvalidPlayerUsernameLength = 2005;

    /// <summary>
    /// Argument 0 is the player's id and argument 1 the field whose unique key clashed, so the two
    /// must not be swapped.
    /// </summary>
    [ErrorText("Failed to save player with id {0} due to MongoDB key conflict on field: {1}.",
        "{0} kimlikli oyuncu, {1} alanındaki MongoDB anahtar çakışması nedeniyle kaydedilemedi.")]
    public const int PlayerSaveConflict = 2006;

    /// <summary>
    /// Needs both values, because a UID identifies a player only together with its provider.
    /// </summary>
    [ErrorText("Player with provider \"{0}\" and UID \"{1}\" not found.",
        "Sağlayıcısı \"{0}\" ve UID'si \"{1}\" olan oyuncu bulunamadı.")]
    public const int PlayerWithProviderUidNotFound = 2007;
}
