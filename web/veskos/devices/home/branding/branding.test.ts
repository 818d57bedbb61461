import { expect, test, vi } from 'vitest';
import { readDeviceReport } from '../../../../common/frames/index';
import { ConfigManage, cfg } from '../../../foundation/config/runtimeConfig';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import { findCustomLogo } from './Logo';
import { RESOURCE_ERROR_NOTICE_CODE, reloadOnResourceError } from './reloadOnResourceError';

test.for([
  [{ logo: 'own.svg' }, 'http://127.0.0.1:80/own.svg'],
  [{ logo: 'http://other.example/own.svg' }, undefined],
  [{ logo: 'http://[' }, undefined],
  [{ logo: 7 }, undefined],
  [{}, undefined],
  [null, undefined],
] as const)('%j names the logo %s', ([custom, address]) => {
  expect(findCustomLogo(custom, 'http://127.0.0.1:80/index.html')).toBe(address && new URL(address).href);
});

test('a hardware console tells of a missing file and loads its page again, once', () => {
  vi.useFakeTimers();
  const [kept, reload, sendFrame] = [new Map<string, string>(), vi.fn(), vi.fn()];
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
  });
  vi.stubGlobal('window', { location: { reload } });
  GlobalInstances.getInstance().setWsWorker({ sendFrame } as never);
  const failOn = (runtime: string) => {
    ConfigManage.getInstance().setConfig({ ...cfg, runtime } as never);
    reloadOnResourceError({ url: 'own.svg' });
    vi.runAllTimers();
    return reload.mock.calls.length;
  };
  expect(['pc', 'skelda', 'skelda'].map(failOn)).toEqual([0, 1, 1]);
  expect(sendFrame).toHaveBeenCalledOnce();
  expect(readDeviceReport(sendFrame.mock.calls[0]?.[0])).toMatchObject({
    tag: RESOURCE_ERROR_NOTICE_CODE,
    header: { seq: 0, sn: '', source: '' },
    data: { url: 'own.svg' },
  });
});
