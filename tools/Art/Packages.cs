/*
 * Installs the tool's npm packages where they are missing and copies two font families with their
 * licences into the content folder. CopyFonts calls Install first, because Copy reads straight
 * from node_modules.
 */
namespace Art;

/// <summary>The fonts and icons that come from packages; their versions are in package.json.</summary>
static class Packages
{
    static readonly string s_folder = Path.Combine(Folders.Tool, "node_modules");

    public static void Install()
    {
        // Only the folder's existence counts, so new versions in package.json arrive once
        // node_modules has been deleted.
        if (!Directory.Exists(s_folder)) Command.Run("npm", ["install", "--silent"], Folders.Tool);
    }

    /// <summary>Copies the game's fonts with their licences.</summary>
    public static void CopyFonts()
    {
        Install();
        Copy("baloo-2", "800ExtraBold/Baloo2_800ExtraBold.ttf", "Baloo2-ExtraBold.ttf");
        Copy("nunito", "800ExtraBold/Nunito_800ExtraBold.ttf", "Nunito-ExtraBold.ttf");
        Copy("nunito", "900Black/Nunito_900Black.ttf", "Nunito-Black.ttf");
        Copy("baloo-2", "LICENSE_FONT", "Baloo2-LICENSE.txt");
        Copy("nunito", "LICENSE_FONT", "Nunito-LICENSE.txt");
    }

    static void Copy(string package, string from, string to)
    {
        string fonts = Directory.CreateDirectory(Path.Combine(Folders.Content, "fonts")).FullName;
        File.Copy(Path.Combine(s_folder, "@expo-google-fonts", package, from), Path.Combine(fonts, to), overwrite: true);
    }
}
