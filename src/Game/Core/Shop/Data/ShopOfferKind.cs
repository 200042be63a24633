namespace Core.Shop.Data;

/// <summary>The offers that sell products of the catalogue, in the order in which they are told of a purchase.</summary>
public enum ShopOfferKind
{
    Progress,
    Step,
    PushTheTempo,
    Welcome,
    OnePlusOne,
    DorvoChoice,
    DynamicDorvoChoice,
}
