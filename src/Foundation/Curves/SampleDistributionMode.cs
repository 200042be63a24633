namespace Foundation.Curves;

public enum SampleDistributionMode
{
    /// <summary>Longer stretches get more samples.</summary>
    DistanceBased = 0,

    /// <summary>Every stretch between two points gets the same number.</summary>
    TreatEqual = 1,
}
