using Core.LiveOps;
using Core.LiveOps.OnePlusOneOffer;

namespace Core.Options;

/// <summary>Steers the one-plus-one offer, and shows its calendar.</summary>
sealed class OnePlusOneOfferOptions : DebugOptions
{
    const string OnePlusOne = "1+1 Offer";

    [Option(OnePlusOne, "1+1 Status")]
    public string One_Plus_One_Status => OnePlusOneOfferService.Instance.DebugStatus;

    [Option(OnePlusOne)] public DayOfWeek One_Plus_One_Day_1 => OnePlusOneOfferConfig.GetDay(0) ?? DayOfWeek.Monday;
    [Option(OnePlusOne)] public DayOfWeek One_Plus_One_Day_2 => OnePlusOneOfferConfig.GetDay(1) ?? DayOfWeek.Thursday;
    [Option(OnePlusOne)] public int One_Plus_One_Start_Hour_UTC => OnePlusOneOfferConfig.StartHour;
    [Option(OnePlusOne)] public int One_Plus_One_Start_Minute => OnePlusOneOfferConfig.StartMinute;
    [Option(OnePlusOne)] public int One_Plus_One_Window_Hours => OnePlusOneOfferConfig.WindowHours;
    [Option(OnePlusOne)] public bool One_Plus_One_Use_Local_Time => OnePlusOneOfferConfig.UseLocalTime;
    [Option(OnePlusOne)] public int One_Plus_One_Show_Hours => OnePlusOneOfferConfig.DurationHours;
    [Option(OnePlusOne)] public int One_Plus_One_Cooldown_Minutes => OnePlusOneOfferConfig.CooldownMinutes;
    [Option(OnePlusOne)] public int One_Plus_One_Max_Shows_Per_Day => OnePlusOneOfferConfig.MaxCyclesPerWindow;
    [Option(OnePlusOne)] public bool One_Plus_One_Reshow_Unbought => OnePlusOneOfferConfig.ReshowUnbought;

    [Option(OnePlusOne)]
    public void Simulate_One_Plus_One_Purchase() => OnePlusOneOfferService.Instance.DebugSimulatePurchase();

    [Option(OnePlusOne)]
    public void Skip_One_Plus_One_Cooldown() => OnePlusOneOfferService.Instance.DebugSkipCooldown();

    [Option(OnePlusOne)]
    static IEnumerable<OptionRow> OnePlusOneRows() => new LiveOpsRows<OnePlusOneOfferService>("One_Plus_One")
    {
        Reset = static offer => offer.DebugResetEvent(),
        ResetName = "Reset_One_Plus_One_Offer",
        EndNow = static offer => offer.DebugEndEventNow(),
        EndNowName = "End_One_Plus_One_Offer_Now",
    }.Build();
}
