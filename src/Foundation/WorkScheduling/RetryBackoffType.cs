/*
 * Selects how RetryPolicy.GetNextRunTime turns the run count into a delay.
 */
namespace Foundation.WorkScheduling;

public enum RetryBackoffType
{
    Constant = 0,
    Linear = 1,
    Exponential = 2,
}
