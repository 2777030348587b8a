/*
 * Sends events to three receivers of one name and checks that a single one gets each event until
 * it is destroyed.
 */
namespace Vandor.Client.Tests;

public sealed class EventNotifierTests : ClientTest
{
    sealed class Receiver : EventBehaviour
    {
        public int Received;

        public override bool OnReceiveEvent(string eventName, object[] parameter)
        {
            Received++;
            return true;
        }
    }

    [Fact]
    public void OneReceiverOfANameGetsEventsUntilItIsDestroyed()
    {
        Receiver[] receivers = [.. Enumerable.Range(0, 3).Select(static i => new SceneObject($"{i}").Add<Receiver>())];
        Steps();
        // Receiver 0 takes the first event, and the second too, since only receiver 1 is gone by
        // then. After 0 is destroyed, the third goes to receiver 2, hence 2, 0, 1.
        void Send() => EventNotifier.instance.SendEvent(nameof(Receiver), "", "News");
        Send();
        Objects.Destroy(receivers[1].Owner);
        Steps();
        Send();
        Objects.Destroy(receivers[0].Owner);
        Steps();
        Send();
        Assert.Equal([2, 0, 1], receivers.Select(static receiver => receiver.Received));
    }
}
