using Engine.Loop;
using Foundation;

namespace Bench;

static partial class CoreBench
{
    static readonly Dictionary<string, int> s_dictionary = new() { ["coins"] = 5 };
    static int s_sum;

    /// <summary>
    /// A typed setting read, one written and saved later, and a variable, each compared with a dictionary of integers.
    /// </summary>
    public static void Storage()
    {
        MainThread.Claim();
        App.DataFolder = Directory.CreateTempSubdirectory("toys-bench-").FullName;
        Config.Set("coins", 5);
        var coins = new IntVariable { Name = "coins", IsPersistent = true };
        Variable.Initialize([coins]);

        Compare("setting read", ReadSettings, ReadDictionary, "a dictionary");
        Compare("variable read", () => ReadVariable(coins), ReadDictionary, "a dictionary");
        Compare("saved key written", WriteSettings, WriteDictionary, "a dictionary");
        Directory.Delete(App.DataFolder, recursive: true);
    }

    static void ReadSettings()
    {
        for (int i = 0; i < Calls; i++) s_sum += Config.Get<int>("coins");
    }

    static void ReadVariable(IntVariable coins)
    {
        for (int i = 0; i < Calls; i++) s_sum += coins.Value;
    }

    static void ReadDictionary()
    {
        for (int i = 0; i < Calls; i++) s_sum += s_dictionary["coins"];
    }

    static void WriteSettings()
    {
        for (int i = 0; i < Calls; i++) Config.Set("coins", i);
    }

    static void WriteDictionary()
    {
        for (int i = 0; i < Calls; i++) s_dictionary["coins"] = i;
    }
}
