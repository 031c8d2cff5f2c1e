namespace QOR;

public enum PromiseState
{
    Pending,
    Rejected,
    Resolved,
}
