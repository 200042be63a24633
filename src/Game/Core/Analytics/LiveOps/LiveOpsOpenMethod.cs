/*
 * Maps the automatic cause to "auto" and every other cause to "manual".
 */
namespace Core.Analytics.LiveOps;

public static class LiveOpsOpenMethod
{
    public static string Of(OpenCause cause) => cause == OpenCause.Auto ? "auto" : "manual";
}
