using Core.Shop;

namespace Core.Options;

/// <summary>The level-end offers.</summary>
sealed class EgosOptions : DebugOptions
{
    const string Ego = "EGO";

    [Option(Ego)]
    public bool Ego_Enabled
    {
        get => Egos.Enabled;
        set => Egos.ForceEnabled = value;
    }

    [Option(Ego)] public int Ego_Install_Days => Egos.InstallDays;

    [Option(Ego)] public bool Ego_Is_Payer => Egos.IsPayer;

    [Option(Ego)]
    public bool Ego_Show_Bought_Again
    {
        get => Egos.IgnorePurchased;
        set => Egos.IgnorePurchased = value;
    }

    [Option(Ego)] public string Ego_Bought => ListOffers(Egos.Document.Offers.FindAll(static offer => Egos.WasBought(offer.Sku)));

    [Option(Ego)]
    public string Ego_Eligible
    {
        get
        {
            List<EgoDto> eligible = [];
            Egos.GetEligible(eligible);
            return ListOffers(eligible);
        }
    }

    static string ListOffers(List<EgoDto> offers) =>
        offers.Count > 0 ? string.Join(", ", offers.Select(static offer => offer.ShortName)) : "(none)";
}
