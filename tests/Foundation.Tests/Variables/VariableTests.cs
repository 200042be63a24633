using System.Diagnostics.CodeAnalysis;
using Engine.Objects;

namespace Foundation.Tests;

public class VariableTests : StorageTest
{
    readonly List<string> m_heard = [];

    [Fact]
    public void A_persistent_variable_survives_a_restart()
    {
        Initialize(Coins());
        Variable.Get<IntVariable>("Int_Coin").Value = 5;
        GlobalSave.SaveToDisk();
        StartAgain();

        Assert.Throws<InvalidOperationException>(() => Variable.GetValue<int>("Int_Coin"));
        Initialize(Coins());

        Assert.Equal(5, Variable.GetValue<int>("Int_Coin"));
        Assert.Equal("5", GlobalSave.ReadString("Int_Coin"));
    }

    [Fact]
    public void All_copies_of_an_asset_share_one_value_and_each_change_is_told_once()
    {
        var coins = Coins();
        Initialize(coins, new BoolVariable { Name = "Bool_SoundsEnabled", DefaultValue = true });
        coins.AddValueChangedListener(new Handler<int>(m_heard, "config"), invokeImmediately: true);
        Variable.AddValueChangedListener(coins, new Handler<int>(m_heard, "variable"));

        Coins().Value = 5;
        coins.Value = 5;
        coins.Add(2);

        Assert.Equal(7, Coins().Value);
        Assert.Equal(
            ["config 1: 3 > 3", "config 1: 3 > 5", "variable 1: 3 > 5", "config 1: 5 > 7", "variable 1: 5 > 7"], m_heard);
    }

    [Fact]
    public void A_handler_of_two_variables_can_leave_each_of_them()
    {
        var music = new FloatVariable { Name = "music" };
        var sound = new FloatVariable { Name = "sound" };
        Initialize(music, sound);
        var handler = new Handler<float>(m_heard, "heard");
        music.AddValueChangedListener(handler);
        sound.AddValueChangedListener(handler);

        music.RemoveValueChangedListener(handler);
        music.Value = 1;
        sound.Value = 1;
        sound.Value = 1.00000001f;

        Assert.Equal(["heard 2: 0 > 1"], m_heard);
    }

    [Fact]
    public void A_value_that_only_the_cloud_still_has_is_not_replaced_by_the_default()
    {
        var cloud = new CloudSave { Values = { ["Int_Coin"] = "900" } };
        Config.AddRepo(cloud);
        var coins = Coins();
        coins.IsSynced = true;

        Initialize(coins);

        Assert.Equal(900, coins.Value);
        Assert.Equal("900", cloud.Values["Int_Coin"]);
    }

    [Fact]
    public void A_variable_apart_from_the_settings_keeps_its_value_in_memory()
    {
        var level = new IntVariable { Name = "level", UseConfig = false, DefaultValue = 1 };
        Initialize(level);
        level.SetValue(3.5f);
        Config.Set("level", 9);
        Assert.Equal(4, level.Value);
        level.ResetToDefault();
        Assert.Equal(1, level.Value);
    }

    [Fact]
    public void A_missing_variable_gives_the_default_with_a_warning()
    {
        Initialize(Coins());
        Assert.Equal(7, Variable.GetValue("Int_Level", 7));
        Assert.False(Variable.TryGetValue("Int_Coin", out bool _));
        Assert.Throws<KeyNotFoundException>(() => Variable.Get<IntVariable>("Int_Level"));
        Assert.Single(TakeProblems());
    }

    static IntVariable Coins() => new() { Name = "Int_Coin", IsPersistent = true, DefaultValue = 3 };

    static void Initialize(params Variable[] variables)
    {
        var service = DataAsset.Create<VariableService>();
        service.Variables.AddRange(variables);
        service.OnCreate();
    }

    sealed class Handler<T>(List<string> heard, string name) : IEventHandler<ChangeEvent<T>>
    {
        public void OnEventReceived(ref ChangeEvent<T> evt) =>
            heard.Add($"{name} {evt.VariableKey}: {evt.OldValue} > {evt.NewValue}");
    }

    sealed class CloudSave : IConfigReader, IConfigWriter
    {
        public Dictionary<string, string> Values { get; } = [];
        public int Order => -5;
        public ConfigFlags RequiredFlags => ConfigFlags.Sync;
        public ConfigFlags RequiredReadFlags => ConfigFlags.Sync;
        public void GetKeys(List<string> keys) => keys.AddRange(Values.Keys);
        public bool TryRead(string key, [NotNullWhen(true)] out string? value) => Values.TryGetValue(key, out value);
        public bool KeyExists(string key) => Values.ContainsKey(key);
        public void Write(string key, string value, ConfigFlags flags) => Values[key] = value;
        public void Delete(string key) => Values.Remove(key);
    }
}
