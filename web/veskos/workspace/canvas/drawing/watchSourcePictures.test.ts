/*
 * Feeds device reports into the live stores and checks which of them make `watchSourcePictures`
 * call back.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { emitReport, startLiveReports } from '../../../../../tests/support/liveReports';
import { DeviceReportTag as Tag } from '../../../foundation/enums/reportTags';
import { readDeviceInterfaceList } from '../../../foundation/stores/readDeviceSections';
import { watchSourcePictures } from './watchSourcePictures';

const A = 'SIM30006A';

test('pictures are found anew when a crop shows another part of its input, and not for each signal', async () => {
  await startLiveReports();
  const onChange = vi.fn();
  onTestFinished(watchSourcePictures(onChange));
  // The test needs a crop to change, so it fails here if the device has none.
  const [crop = expect.unreachable()] = readDeviceInterfaceList(A).flatMap(({ crops }) => crops);
  emitReport(A, Tag.interfaceTag, [{ interfaceId: 1, state: 0, linkState: 0 }]);
  emitReport(A, Tag.interfaceCropTag, [{ ...crop, name: 'Face' }]);
  expect(onChange).not.toHaveBeenCalled();
  // Adding 1 to the present ratio makes sure that the area differs, whatever the crop held before.
  emitReport(A, Tag.interfaceCropTag, [{ ...crop, crop: { ...crop.crop, xRatio: crop.crop.xRatio + 1 } }]);
  expect(onChange).toHaveBeenCalledOnce();
});
