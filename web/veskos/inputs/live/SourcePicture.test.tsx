// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { deviceManager } from '../../device/core/DeviceManager';
import { LayerSourceType } from '../../foundation/enums/source';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { EchoLayoutEntry } from '../../foundation/types/echo';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { liveStreamsAtom } from './livePictures';
import { SourcePicture } from './SourcePicture';

vi.mock('./VideoEchoManager', async (original) => ({ ...(await original<object>()), openEchoConnect: () => () => {} }));
vi.mock('./followVideoFrames', () => ({
  followVideoFrames: (video: HTMLVideoElement, onFrame: (frame: unknown) => void) => {
    onFrame(video);
    return () => {};
  },
}));

afterEach(cleanup);

/** Shows the crop of an input whose window in the stream is this wide. */
function showCrop(streamWidth: number) {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private readonly tell: (entries: object[]) => void) {}
      observe = () => this.tell([{ isIntersecting: true }]);
      disconnect() {}
    },
  );
  const drawImage = vi.fn();
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ drawImage, clearRect() {} } as never);

  const setCrop = (xRatio: number) => {
    const crop = { xRatio, yRatio: 0, widthRatio: 50_000, heightRatio: 50_000 };
    const input = {
      interfaceId: 1,
      linkInfo: {},
      crops: [{ cropId: 1001, crop }],
      auxiliaryInfo: { connectorInfo: {} },
    };
    deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.interfaceList, [input as unknown as InterfaceRecord]);
  };
  deviceManager.registerDevice('A');
  setCrop(0);
  const window = { x: 0, y: 0, width: streamWidth, height: 100 };
  const layout = [{ source: { sourceType: LayerSourceType.input, sourceId: 1 }, window }] as EchoLayoutEntry[];
  liveStreamsAtom.set([{ sn: 'A', video: document.createElement('video'), layout }]);

  render(<SourcePicture sn="A" sourceType={LayerSourceType.crop} sourceId={1001} />);
  /** Reads which part of the video was drawn last, as x, y, width and height. */
  const readPart = () => drawImage.mock.lastCall?.slice(1, 5);
  return { setCrop, readPart };
}

test('a crop that is changed while its live picture is shown shows its new part at once', () => {
  const { setCrop, readPart } = showCrop(200);
  expect(readPart()?.[0]).toBe(0);
  act(() => setCrop(50_000));
  expect(readPart()?.[0]).toBe(100);
});

test('a crop that ends within a pixel of the video shows nothing of what lies beside it', () => {
  const { readPart } = showCrop(25);
  expect(readPart()).toEqual([0, 0, 12.5, 50]);
});
