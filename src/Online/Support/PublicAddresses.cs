namespace DorvoBrumo.Support;

/// <summary>Where players find the game's makers. All of it is to be filled in before the game is published.</summary>
public sealed class PublicAddresses : DataAsset
{
    /// <summary>The game's page in its store. Empty while there is none: then nothing offers to open it.</summary>
    [Authored] public string StorePage { get; set; } = "";

    [Authored] public string TermsOfService { get; set; } = "";

    [Authored] public string PrivacyPolicy { get; set; } = "";

    [Authored] public string SupportMail { get; set; } = "";

    /// <summary>The host of the invitation links that players send.</summary>
    [Authored] public string InviteCustomDomain { get; set; } = "";

    /// <summary>The attribution service's own host for such links.</summary>
    [Authored] public string InviteOneLinkDomain { get; set; } = "";
}
