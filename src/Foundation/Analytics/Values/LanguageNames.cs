/*
 * Turns a language code into an English name by looking it up in a fixed table, which is filled
 * once and then only read. CommonAnalyticsValues.SystemLanguage passes it the device's language. A
 * code that the table lacks yields "Unknown" instead of an exception, so a new language needs only
 * a new entry here.
 */
namespace Foundation;

/// <summary>The languages' English names, which .NET lacks in the invariant culture.</summary>
static class LanguageNames
{
    /// <summary>
    /// Keys are compared exactly, case included: "en" finds "English", while "EN" or "en-US" ends
    /// as "Unknown". Several codes may share a name, as "nb", "nn" and "no" do.
    /// </summary>
    static readonly Dictionary<string, string> s_names = new()
    {
        ["af"] = "Afrikaans",
        ["ar"] = "Arabic",
        ["be"] = "Belarusian",
        ["bg"] = "Bulgarian",
        ["ca"] = "Catalan",
        ["cs"] = "Czech",
        ["da"] = "Danish",
        ["de"] = "German",
        ["el"] = "Greek",
        ["en"] = "English",
        ["es"] = "Spanish",
        ["et"] = "Estonian",
        ["eu"] = "Basque",
        ["fi"] = "Finnish",
        ["fo"] = "Faroese",
        ["fr"] = "French",
        ["he"] = "Hebrew",
        ["hi"] = "Hindi",
        ["hr"] = "Croatian",
        ["hu"] = "Hungarian",
        ["id"] = "Indonesian",
        ["is"] = "Icelandic",
        ["it"] = "Italian",
        ["ja"] = "Japanese",
        ["ko"] = "Korean",
        ["lt"] = "Lithuanian",
        ["lv"] = "Latvian",
        ["nb"] = "Norwegian",
        ["nl"] = "Dutch",
        ["nn"] = "Norwegian",
        ["no"] = "Norwegian",
        ["pl"] = "Polish",
        ["pt"] = "Portuguese",
        ["ro"] = "Romanian",
        ["ru"] = "Russian",
        ["sk"] = "Slovak",
        ["sl"] = "Slovenian",
        ["sr"] = "Serbian",
        ["sv"] = "Swedish",
        ["th"] = "Thai",
        ["tr"] = "Turkish",
        ["uk"] = "Ukrainian",
        ["vi"] = "Vietnamese",
        ["zh"] = "Chinese",
    };

    /// <param name="code">Two letters, such as "en".</param>
    public static string Find(string code) => s_names.GetValueOrDefault(code, "Unknown");
}
