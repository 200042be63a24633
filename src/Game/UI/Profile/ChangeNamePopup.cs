using Core.Texts;
using DorvoBrumo.Backend;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Asks for the player's name. A valid one is applied at once, and rolled back if the server refuses it.</summary>
public sealed class ChangeNamePopup : Popup
{
    static readonly ValidationSettings s_rules =
        new(MinLength: 3, MaxLength: 16, IgnoreSpace: true, CanContainSpecialCharacters: false);

    [Authored] TextInput m_nameInput = null!;
    [Authored] Text m_title = null!;
    [Authored] AvatarView m_avatar = null!;

    /// <summary>The cross that empties the field.</summary>
    [Authored] SceneObject m_clearButton = null!;

    public override void OnCreate()
    {
        m_nameInput.Changed.Add(name => m_clearButton.SetActive(name.Length > 0));
        m_nameInput.Accepts = static letter => char.IsAsciiLetterOrDigit(letter) || letter == ' ';
        m_nameInput.Refused = ExplainRefusal;
    }

    [Callable]
    public void ClearName()
    {
        m_nameInput.Text = "";
        m_nameInput.Focus();
    }

    [Callable]
    public void ChangePlayerName()
    {
        if (IsClosing) return;
        string name = m_nameInput.Text.Trim();
        var result = NameValidator.Validate(name, s_rules);
        if (!result.IsValid)
        {
            Log.Message($"Username {name} is invalid. Error: {result.Message}", this);
            bool isBadWord = ProfanityChecker.IsMatch(name);
            UIController.Instance!.ShowWarningText(Loc.Get(isBadWord ? "validation.name_invalid" : "validation.username_invalid"));
            m_nameInput.Focus();
            return;
        }

        Log.Message($"Changing name to {name}", this);
        string previous = PlayerProfile.Name;
        PlayerProfile.IsNameSet = true;
        PlayerProfile.Name = name;
        Close();
        PushNameAsync(name, previous).Forget();
    }

    protected override void OnOpen()
    {
        m_title.Value = Loc.Get(PlayerProfile.IsNameSet ? "profile.change_name" : "profile.enter_name");
        m_avatar.ShowPlayer();
        ClearName();
    }

    /// <summary>Names the accented letters that were dropped, since they belong to many a real name.</summary>
    static void ExplainRefusal(string refused)
    {
        string letters = string.Join(' ', refused.Where(static c => c is >= 'À' and <= 'ɏ' && char.IsLetter(c)).Distinct().Take(5));
        UIController.Instance!.ShowWarningText(letters.Length > 0
            ? Loc.Get("validation.letters_refused", ("letters", letters))
            : Loc.Get("validation.name_special_chars"));
    }

    static async Promise PushNameAsync(string name, string previous)
    {
        var backend = BackendService.Instance;
        string playerId = backend.PlayerId;
        var result = await backend.Profile.PushProfileAsync(name, PlayerProfile.Icon, PlayerProfile.Frame);
        if (result is not (ProfilePushResult.InvalidUsername or ProfilePushResult.Rejected)) return;

        // A late refusal mustn't overwrite a newer name, or that of another account.
        if (PlayerProfile.Name != name || backend.PlayerId != playerId) return;
        Log.Warning($"Server rejected username '{name}' ({result}); reverting to '{previous}'.");
        PlayerProfile.Name = previous;
    }
}
