using Core.Texts;

namespace Core.UI;

/// <summary>Whoever has chosen no name, the player or somebody else, is called a guest.</summary>
public static class GuestName
{
    public static string Or(string? name) => string.IsNullOrWhiteSpace(name) ? Loc.Get("profile.no_name") : name;
}
