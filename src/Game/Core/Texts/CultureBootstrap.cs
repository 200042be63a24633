using System.Globalization;

namespace Core.Texts;

/// <summary>Numbers and dates read and write the same on every machine, on every thread.</summary>
public static class CultureBootstrap
{
    public static void ForceInvariantCulture()
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = CultureInfo.InvariantCulture;
    }
}
