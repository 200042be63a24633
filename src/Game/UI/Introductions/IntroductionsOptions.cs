using Core.UI;

namespace Core.Options;

sealed class IntroductionsOptions : DebugOptions
{
    [Option(LevelCategory)]
    public void Reset_Obstacle_Tutorials()
    {
        ObstacleTutorialController.ResetAllSeen();
        Log.Message("[DebugOptions] Obstacle tutorials reset — re-enter a tutorial level "
            + "(e.g. 28 Pinata, 19 Multi-Stage) to replay it.");
    }
}
