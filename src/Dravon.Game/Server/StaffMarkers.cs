namespace Dravon;

/// <summary>
/// The numbers by which a deployment marks its administrators and testers. None is set unless the program is told one.
/// </summary>
public static class StaffMarkers
{
    static StaffMarkers() => GameLoop.OnReset(() => Administrator = Tester = 0);

    public static int Administrator { get; set; }

    public static int Tester { get; set; }

    extension(Profile profile)
    {
        public bool IsAdministrator => new StaffRule(Administrator, Tester).IsAdministrator(profile);

        public bool IsTester => new StaffRule(Administrator, Tester).IsTester(profile);
    }
}
