using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.Loop;
using Foundation;

namespace Driver;

/// <summary>Puts the player into a state that would take long to reach by playing.</summary>
static class SaveCommands
{
    /// <summary>A folder of that name is in the way of the file that every save writes first.</summary>
    static string TemporarySave => SafeFile.TemporaryPathOf(Path.Combine(App.DataFolder, "saves", "android", "default.json"));

    [Command("set KEY VALUE...", "a saved value, a setting or a variable, such as Int_Coin", BeforeStart = true)]
    public static void Set(Session session, string key, string value)
    {
        if (session.IsRunning)
        {
            Write(key, value);
            session.RunFrame();
            return;
        }

        // Services read the value from disk when they are created. Values stored elsewhere are set before their first frame.
        GlobalSave.WriteString(key, value);
        GlobalSave.SaveToDisk();
        session.ServicesStarted += () =>
        {
            if (FindVariable(key) != null || PlayerSaveService.IsSyncedKey(key)) Write(key, value);
        };
    }

    [Command("disk full", "from now on the game can't save")]
    static void FillDisk(Session session) => Directory.CreateDirectory(TemporarySave);

    [Command("disk free", "it can again")]
    static void FreeDisk(Session session) => Directory.Delete(TemporarySave);

    static void Write(string key, string value)
    {
        var variable = FindVariable(key);
        if (variable != null) SetVariable(variable, value);
        else Config.Set(key, value, PlayerSaveService.IsSyncedKey(key) ? ConfigFlags.Synced : ConfigFlags.Default);
        GlobalSave.SaveToDisk();
    }

    static Variable? FindVariable(string key) =>
        Variable.AllVariables.FirstOrDefault(variable => variable.Name == key || variable.ConfigName == key);

    static void SetVariable(Variable variable, string text)
    {
        object? value;
        try { value = TypeConverter.Convert(text, typeof(string), variable.GetDataType()); }
        catch (Exception e) { throw new ScriptException($"{variable.Name} can't be \"{text}\": {e.Message}"); }

        variable.SetValueAsObject(value!);
    }
}
