/*
 * Names what opened an offer: "auto" for OpenCause.Auto, otherwise "manual".
 */
namespace Core.Analytics.Offers;

public static class OfferTriggers
{
    public static string Of(OpenCause cause) => cause == OpenCause.Auto ? "auto" : "manual";
}
