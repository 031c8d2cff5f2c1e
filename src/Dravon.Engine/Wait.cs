namespace Dravon.Engine;

public class Wait;
