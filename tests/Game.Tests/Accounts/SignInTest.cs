using DorvoBrumo.Social;
using Engine.UI.Widgets;
using Game.Tests.Backend;

namespace Game.Tests.Accounts;

/// <summary>Base of tests in which players sign in and out of the accounts of the test server.</summary>
public abstract class SignInTest : OnlineTest
{
    protected const SocialCredentialType Google = SocialCredentialType.Google;
    protected const int SandyCoins = 7000;

    internal FakeGoogle GoogleKit { get; } = new();

    protected static SocialLoginService Login => SocialLoginService.Instance;

    protected static UIController Hub => UIController.Instance!;

    protected void Open(string device, bool isNew = true)
    {
        Start(device, (GoogleCredentialProvider.WebClientIdKey, "test"));
        OutsideServices.Google = GoogleKit;
        if (isNew) Level.Value = 2;
        Scenes.Load(UIController.SceneName, SceneLoadMode.Alone);
        if (isNew) Sync();
    }

    protected void SignIn(string user)
    {
        GoogleKit.User = user;
        Login.LoginAsync(Google).Forget();
    }

    /// <summary>Waits for the login, holding back the game's retry delays while a cut connection is being restored.</summary>
    protected void Finish() => Until(() =>
    {
        for (int i = 0; i < 20_000 && !Backend.IsConnected && !Server.Faults.IsAway; i++) Step(0.0001);
        return !Login.IsBusy && !Hub.FullScreenProgress.IsShown;
    });

    protected int CoinsOf(string playerId) => Server.Read(state => state.Accounts[playerId].SavedNumber("Int_Coin"));

    /// <summary>Sandy has a game on one device, and is asked on a second one whether to switch to it.</summary>
    protected (string Sandy, string Own) OfferSwitch(Action? beforeSignIn = null)
    {
        Open("first");
        Coins.Value = SandyCoins;
        SignIn("sandy");
        Finish();
        Sync();
        string sandy = Backend.PlayerId;
        Open("second");
        beforeSignIn?.Invoke();
        SignIn("sandy");
        Until(() => Hub.ConfirmSwitchUI.IsShown);
        return (sandy, Backend.PlayerId);
    }

    /// <summary>Agrees to leave the present game for that of the other account, or for a new one.</summary>
    protected void Accept()
    {
        Until(static () => Hub.ConfirmSwitchUI.IsShown || Hub.DeleteAccountUI.IsShown);
        var question = Hub.ConfirmSwitchUI.IsShown ? Hub.ConfirmSwitchUI : Hub.DeleteAccountUI;
        question.Existing!.GetAllBelow<Button>().First(static button => button.Owner.Name == "ActionButton").Click();
    }
}
