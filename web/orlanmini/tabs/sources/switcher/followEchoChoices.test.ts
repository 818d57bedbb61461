// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { VideoPlayServiceRegistry } from '../../../../kit/video/VideoPlayServiceRegistry';
import { ECHO_MAP_NAMES } from '../../../../veskos/device/echo/echoChoices';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { EchoEntry } from '../../../../veskos/foundation/types/echo';
import { listEchoParams } from '../list/echoParams';
import { followEchoChoices } from './followEchoChoices';
import { playStreams } from './playStreams';
import { useSwitcherStore } from './switcherStore';

const DEVICE = { sn: 'A', ip: '127.0.0.11', projectInfo: { identify: 'tour' } } as DeviceRecord;
const STREAMS = [{ index: 0, url: '/echo/0', echoLayout: [] }] as unknown as EchoEntry[];

beforeEach(() => localStorage.clear());

test.each([
  [ECHO_MAP_NAMES.projectEchoMap, 'tour', 'gala'],
  [ECHO_MAP_NAMES.deviceEchoMap, 'A', 'B'],
])('live pictures that the console switches off in "%s" are off here too', (name, own, other) => {
  const init = vi.fn();
  vi.spyOn(VideoPlayServiceRegistry, 'getInstance').mockReturnValue({ init } as never);
  const end = vi.spyOn(VideoPlayServiceRegistry, 'destroy').mockReturnValue();
  onTestFinished(() => void vi.restoreAllMocks());
  const see = () => {
    playStreams(DEVICE, STREAMS);
    const [params] = listEchoParams({ ...useSwitcherStore.getState(), device: DEVICE });
    return [params?.echoState, init.mock.calls.splice(0).length, end.mock.calls.splice(0).length];
  };
  function store(choices: object) {
    localStorage.setItem(name, JSON.stringify(choices));
    window.dispatchEvent(new StorageEvent('storage', { key: name }));
  }

  localStorage.setItem(name, JSON.stringify({ [own]: 0 }));
  onTestFinished(followEchoChoices());
  expect(see()).toEqual([0, 0, 1]);
  store({ [own]: 1, [other]: 0 });
  expect(see()).toEqual([1, 1, 0]);
  store({ [own]: 0 });
  expect(see()).toEqual([0, 0, 1]);
});
