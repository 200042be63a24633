/*
 * Holds the slots for the menu buttons of features, in a component that is added to the hub's
 * owner when MenuButtons first finds none there. A slot gets a name for its log messages and, for
 * some features, the screen that should know the button. FlowOf finds the flow that runs a given
 * type of sequence, and the result is passed to a slot's Attach together with the button.
 */
using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using Core.LiveOps.InviteFriends;
using Core.LiveOps.OnePlusOneOffer;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.StepOffer;
using Core.LiveOps.WatchAndWinOffer;
using Foundation.Sequences;

namespace Core;

/// <summary>
/// The menu buttons that were attached to the hub. The flows that open an event's screens need no button; attaching one puts them
/// back in their place in the menu's queue.
/// </summary>
public sealed class MenuButtonSlots : Component
{
    /// <summary>
    /// The slot listens for this screen's Built event, so a screen built after the button was
    /// attached still gets it. The initializers read the hub, so UIController.Instance must be set
    /// before this component is created.
    /// </summary>
    public MenuButtonSlot<DartNightMenuButton> DartNight { get; } = new("Dart Night", Hub.DartNightUI);
    public MenuButtonSlot<DailyTaskMenuButton> DailyTask { get; } = new("Daily Task", Hub.DailyTaskUI);
    public MenuButtonSlot<BrumoLeagueMenuButton> BrumoLeague { get; } = new("Brumo League");
    public MenuButtonSlot<PushTheTempoMenuButton> PushTheTempo { get; } = new("Push the Tempo", Hub.PushTheTempoUI);
    public MenuButtonSlot<DailyRewardEventMenuButton> DailyReward { get; } = new("Daily Rewards", Hub.DailyRewardEventUI);
    public MenuButtonSlot<InviteFriendsMenuButton> InviteFriends { get; } = new("Invite Friends");
    public MenuButtonSlot<StepOfferMenuButton> StepOffer { get; } = new("Step Offer", Hub.StepOfferUI);
    public MenuButtonSlot<WatchAndWinOfferMenuButton> WatchAndWinOffer { get; } = new("Watch & Win", Hub.WatchAndWinOfferUI);
    public MenuButtonSlot<ProgressOfferMenuButton> ProgressOffer { get; } = new("Progress Offer", Hub.ProgressOfferUI);
    public MenuButtonSlot<OnePlusOneOfferMenuButton> OnePlusOneOffer { get; } = new("1+1 Offer", Hub.OnePlusOneOfferUI);
    public MenuButtonSlot<DorvoChoiceOfferMenuButton> DorvoChoiceOffer { get; } = new("Dorvo Choice", Hub.DorvoChoiceOfferUI);

    public MenuButtonSlot<DynamicDorvoChoiceOfferMenuButton> DynamicDorvoChoiceOffer { get; } =
        new("Dynamic Dorvo Choice", Hub.DynamicDorvoChoiceOfferUI);

    /// <summary>
    /// Static because property initializers can't use instance members.
    /// </summary>
    static UIController Hub => UIController.Instance!;
}

static class MenuButtonSlotsExtensions
{
    extension(UIController hub)
    {
        public MenuButtonSlots MenuButtons => hub.Owner.GetOrAdd<MenuButtonSlots>();

        /// <summary>The flow with the file that runs it, for <see cref="MenuButtonSlot{TButton}.Attach"/>.</summary>
        public (MenuFlow Host, ISequence? Flow) FlowOf<T>() where T : BlockSequence
        {
            // Takes the first flow with a run of type T or a subclass, and throws
            // InvalidOperationException if there is none.
            var host = MainSequenceService.Instance.Flows.First(static flow => flow.Runs.OfType<T>().Any());
            return (host, host.Runs.OfType<T>().First());
        }
    }
}
