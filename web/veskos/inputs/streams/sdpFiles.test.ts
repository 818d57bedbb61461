// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { diskRequestAtom } from '../../api/files/chooseFiles';
import { ConfigManage } from '../../foundation/config/configManage';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage } from '../../foundation/messages/lookup';
import { mayReplacePicture } from '../sources/inputsOnAir';
import { SdpUploadState, uploadSdpFile, uploadSdpWithDialog } from './sdpFiles';

vi.mock('../sources/inputsOnAir', () => ({ mayReplacePicture: vi.fn(async () => true) }));
// Just toFileAccess is replaced. The size check and its reply code stay real, as the expected
// states depend on them.
vi.mock(import('../attributes/interfaceFileAccess'), async (load) => ({
  ...(await load()),
  toFileAccess: async () => ({ connectUrl: '', token: '', interfaceId: 1, interfaceIds: [{ interfaceId: 1 }] }),
}));

test('a hardware console keeps the dialog open after a failure, for another file', async () => {
  vi.spyOn(ConfigManage, 'getExpandCfg').mockReturnValue({ isBigConsole: true } as never);
  // Each upload that reaches the bridge takes the next code. The attempt that the operator
  // declines takes none, which leaves success for the last one.
  const codes: number[] = [ReplyCode.badParameter, 102, ReplyCode.success];
  const edidImportByPath = vi.fn(async () => ({ code: codes.shift() }));
  vi.stubGlobal('desktopBridge', { edidImportByPath });
  const ends: SdpUploadState[] = [];
  await uploadSdpWithDialog({ sn: 'A', interfaceId: 1, general: { name: 'IP 1' } } as never, (end) => ends.push(end));

  // The dialog leaves its request in the atom, and calling use stands for picking a file. A
  // returned text keeps the dialog open; undefined does not.
  const use = diskRequestAtom.get()?.use ?? expect.unreachable();
  expect(await use(['E:/bad.sdp'])).toBe(formatMessage({ id: 'device-video-upload-file-parse-fail' }));
  expect(await use(['E:/huge.sdp'])).toBe(formatMessage({ id: 'st2110-sdp-load-range' }));
  // An input that went on air while the file was chosen is asked about, and keeps its stream.
  vi.mocked(mayReplacePicture).mockResolvedValueOnce(false);
  expect(await use(['E:/good.sdp'])).toBeUndefined();
  expect(edidImportByPath).toHaveBeenCalledTimes(2);
  expect(await use(['E:/good.sdp'])).toBeUndefined();
  // Four picks give three ends, because a declined upload has no state to report.
  expect(ends).toEqual([SdpUploadState.parseFail, SdpUploadState.tooLarge, SdpUploadState.success]);
});

test('a page in a browser sends no file that is too large', async () => {
  // The file is one byte over 1 MiB, 1,048,577 bytes. uploadSdpFile returns before it asks about
  // the input or builds a request.
  const file = new File([new Uint8Array(1024 * 1024 + 1)], 'huge.sdp');
  expect(await uploadSdpFile({ sn: 'A', interfaceId: 1, general: {} } as never, file)).toBe(SdpUploadState.tooLarge);
});
