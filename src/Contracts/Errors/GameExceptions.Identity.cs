/*
 * Defines the codes for accounts, sign-in providers and moving a sign-in between accounts,
 * numbered from 15000. The texts up to 15003 have placeholders and need arguments in the order of
 * their numbers. From 15004 on they are complete sentences, so throwing them without arguments
 * shows the text as it stands, with no name prefix.
 */
namespace ZarederIdeve.Contracts.Errors;

// Accounts and signing in.
public static partial class GameExceptions
{
    [ErrorText("Firebase auth user with id \"{0}\" not found.", "\"{0}\" kimlikli Firebase kullanıcısı bulunamadı.")]
    public const int FirebaseAuthUserNotFound = 15000;

    /// <summary>
    /// Takes the provider first, then the Firebase user.
    /// </summary>
    [ErrorText("Provider \"{0}\" not linked for Firebase user \"{1}\".",
        "\"{0}\" sağlayıcısı \"{1}\" Firebase kullanıcısına bağlı değil.")]
    public const int FirebaseProviderNotLinked = 15001;

    /// <summary>
    /// Despite its name, this reports a failed unlinking. It takes provider, user and reason in
    /// that order, though Turkish starts with the user. With only two arguments formatting fails,
    /// and the text appears with its placeholders unfilled.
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
    /// In this group of codes the source is the account that gives up the sign-in and the target
    /// the one that receives it.
    /// </summary>
    [ErrorText("The account being linked from was not found.", "Bağlantının alınacağı hesap bulunamadı.")]
    public const int AuthTransferSourceNotFound = 15007;

    [ErrorText("The account being linked to was not found.", "Bağlanılacak hesap bulunamadı.")]
    public const int AuthTransferTargetNotFound = 15008;

    /// <summary>
    /// Concerns a second sign-in of the same kind: an account that already has one from a provider
    /// cannot take another from it.
    /// </summary>
    [ErrorText("This account is already linked to another sign-in of the same kind.",
        "Bu hesap zaten aynı türden başka bir girişe bağlı.")]
    public const int AuthTransferProviderConflict = 15009;

    [ErrorText("The account being linked from does not have that sign-in.", "Bağlantının alınacağı hesapta bu giriş yok.")]
    public const int AuthTransferSourceProviderMissing = 15010;

    /// <summary>
    /// Means that no provider was named at all, whereas ProviderNotConfigured is about a sign-in
    /// method that is not on offer.
    /// </summary>
    [ErrorText("A sign-in provider must be specified.", "Bir giriş sağlayıcısı belirtilmelidir.")]
    public const int AuthProviderIdInvalid = 15011;

    [ErrorText("This needs an up-to-date app. Please update the game.",
        "Bunun için güncel bir uygulama gerekiyor. Lütfen oyunu güncelleyin.")]
    public const int IdentitySessionRequired = 15012;

    /// <summary>
    /// Says that the check did not succeed; ProviderVerificationUnavailable says that sign-in
    /// cannot be used for the moment. Keep them apart, since only the latter asks the player to
    /// wait.
    /// </summary>
    [ErrorText("Sign-in could not be verified. Please try again.", "Giriş doğrulanamadı. Lütfen tekrar deneyin.")]
    public const int ProviderCredentialInvalid = 15013;

    [ErrorText("Sign-in is temporarily unavailable. Please try again in a moment.",
        "Giriş şu anda kullanılamıyor. Lütfen biraz sonra tekrar deneyin.")]
    public const int ProviderVerificationUnavailable = 15014;

    [ErrorText("This sign-in method is not available.", "Bu giriş yöntemi kullanılamıyor.")]
    public const int ProviderNotConfigured = 15015;

    [ErrorText("This sign-in has expired. Please sign in again.", "Bu girişin süresi doldu. Lütfen yeniden giriş yapın.")]
    public const int IdentityOfferNotFound = 15016;

    /// <summary>
    /// Like IdentitySessionRequired this tells the player to update, but here the flow itself is
    /// gone, while there the action needs a newer app.
    /// </summary>
    [ErrorText("This sign-in flow is no longer available. Please update the game.",
        "Bu giriş akışı artık kullanılamıyor. Lütfen oyunu güncelleyin.")]
    public const int LegacyAuthFlowDisabled = 15017;

    [ErrorText("There is no account switch to finish.", "Tamamlanacak bir hesap değişikliği yok.")]
    public const int AccountSwitchNotFound = 15018;

    [ErrorText("This tool is only available in development.", "Bu araç yalnızca geliştirme ortamında kullanılabilir.")]
    public const int IdentityToolNotAllowed = 15019;

    /// <summary>
    /// Sends the player to support and has no placeholder, so any details for support have to
    /// travel in Exception.Data.
    /// </summary>
    [ErrorText("Account deletion is handled by our support team. Please contact support.",
        "Hesap silme işlemini destek ekibimiz yapar. Lütfen destekle iletişime geçin.")]
    public const int AccountDeletionBySupport = 15020;
}
