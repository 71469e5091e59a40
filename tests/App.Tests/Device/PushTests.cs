using Vesk.App.Device;

namespace Vesk.App.Tests.Device;

public sealed class PushTests
{
    [Fact]
    public void An_opened_notification_becomes_a_route() =>
        Assert.Equal("type;course;id;12;", VeskNotiq.RouteOf("""{"type":"course","id":12}"""));
}
