// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { type DescriptionFolder, readDocuments, toListing } from '../../../simulator/featureDescriptions';
import { parseDeviceConfigFiles } from '../device/utils/xml/parseListing';
import { DeviceXmlConsumeReader } from '../device/utils/xml/readers';
import { listNavItems, type PageDevice, type PageFacts } from '../devices/home/frame/navigation';
import { DeviceSeriesType } from '../foundation/enums/device';
import { ScreenType } from '../foundation/enums/screen';
import { NAV_ITEMS } from './navItems';

const unread: PageDevice = { seriesType: DeviceSeriesType.Fyrn3 };
const readFrom = (folder: DescriptionFolder): PageDevice => ({
  ...unread,
  description: new DeviceXmlConsumeReader(parseDeviceConfigFiles(toListing(readDocuments(folder)))),
});

test('no entry of the navigation is pushed away by those that come once the devices have told what they have', () => {
  /** The entries that hang from the top, and those that stand at the foot, each from its end. */
  function list(facts: PageFacts) {
    const items = listNavItems(NAV_ITEMS, facts, 'pc');
    const keysOf = (part: typeof items) => part.map(({ key }) => key);
    const [top, foot] = [items.filter(({ isAtFoot }) => !isAtFoot), items.filter(({ isAtFoot }) => isAtFoot)];
    expect(items).toEqual([...top, ...foot]);
    return { top: keysOf(top), foot: keysOf(foot).reverse() };
  }
  const early = list({ devices: [unread, unread], entered: unread });
  const [entered, other] = [readFrom('largeProcessor'), readFrom('allInOneBox')];
  const all = list({ devices: [entered, other], entered, screenTypes: [ScreenType.LED, ScreenType.MVR] });
  expect(all).toEqual({
    top: [...early.top, '/mvr', '/screen-led', '/monitor', '/plan', '/audio-matrix'],
    foot: early.foot,
  });
});
