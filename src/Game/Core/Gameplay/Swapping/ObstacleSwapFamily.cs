namespace Core.Gameplay;

/// <summary>A template's name without its size: "Box_2" is a Box.</summary>
public static class ObstacleSwapFamily
{
    /// <param name="size">With its "_"; empty if the name has none.</param>
    public static void Split(string? id, out string family, out string size)
    {
        (family, size) = (id ?? "", "");
        int cut = family.LastIndexOf('_');
        if (cut < 1 || cut == family.Length - 1) return;
        if (family.AsSpan(cut + 1).ContainsAnyExceptInRange('0', '9')) return;
        (family, size) = (family[..cut], family[cut..]);
    }

    public static string FamilyOf(string? id)
    {
        Split(id, out string family, out _);
        return family;
    }
}
