using System.Text.RegularExpressions;
using Engine.Loop;

namespace Foundation;

/// <summary>
/// Takes out of a text what nobody else needs to know: where the game and its files are, the name of the player's account on this
/// machine, mail addresses and access tokens. Whatever leaves the machine for support passes through here, since the message of
/// any exception may hold such.
/// </summary>
public static partial class PersonalData
{
    static readonly Regex s_accountName = FindAccountName();

    public static string RemoveFrom(string text)
    {
        text = Hide(text, App.DataFolder, "<data>");
        text = Hide(text, Path.GetDirectoryName(App.ContentFolder), "<game>");
        text = s_accountName.Replace(text, "<player>");
        text = MailAddress().Replace(text, "<mail>");
        return Token().Replace(text, "<token>");
    }

    /// <param name="folder">Not a root, which every path begins with.</param>
    static string Hide(string text, string? folder, string name) =>
        string.IsNullOrEmpty(folder) || folder == Path.GetPathRoot(folder)
            ? text
            : text.Replace(folder, name, StringComparison.OrdinalIgnoreCase);

    /// <summary>As a part of a path: the home folder is named after the account, and so are the places of removable disks.</summary>
    static Regex FindAccountName()
    {
        string home = Path.GetFileName(System.Environment.GetFolderPath(System.Environment.SpecialFolder.UserProfile));
        var names = new[] { System.Environment.UserName, home }.Where(static name => name.Length > 0).Select(Regex.Escape);
        return new Regex($@"(?<=[\\/])({string.Join('|', names.DefaultIfEmpty("(?!)"))})(?![\w-]|\.\w)", RegexOptions.IgnoreCase);
    }

    [GeneratedRegex(@"[\w.+-]+@[\w-]+(\.[\w-]+)+")]
    private static partial Regex MailAddress();

    /// <summary>What follows "Bearer" or "token=", and signed tokens wherever they stand.</summary>
    [GeneratedRegex(
        """(?<=\bBearer\s+|token["']?\s*[:=]\s*["']?)[\w.~+/=-]{16,}|\beyJ[\w-]+\.[\w-]+\.[\w-]*""", RegexOptions.IgnoreCase)]
    private static partial Regex Token();
}
