using System.Globalization;

namespace Core.Texts;

/// <summary>Makes numbers and dates parse and format the same on every machine and thread.</summary>
public static class CultureBootstrap
{
    public static void ForceInvariantCulture()
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = CultureInfo.InvariantCulture;
    }
}
