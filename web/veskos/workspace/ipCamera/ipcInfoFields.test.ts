import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import type { FormatMessage } from '../../foundation/messages/lookup';
import type { IpcDecodeState, IpcFetchState } from '../../foundation/types/ipCamera';
import { showDecodeField, showFetchField } from './ipcInfoFields';

/** Gives the id of a text in place of the text. */
const toId: FormatMessage = ({ id }) => id;

const description = describedBy({
  'device/feature.xml':
    '<Device><IPC><FirmURLRule><Firms><Firm Value="2" NameKey="other"/></Firms></FirmURLRule></IPC></Device>',
});

test.for([
  [{ decodeState: 0 }, 'decodeState', 'ipc-decode-state-0-decode'],
  [{ linkState: 0 }, 'linkState', 'ipc-decode-state-0-link'],
  [{ linkState: 254 }, 'linkState', 'ipc-decode-state-254-link'],
  [{ decodeState: 24 }, 'decodeState', 'ipc-decode-state-24'],
  [{ decodeState: 99 }, 'decodeState', 'ipc-decode-state-unknown'],
  [{ encodeType: 0 }, 'encodeType', 'H264'],
  [{ imageResolution: { imageWidth: 1920, imageHeight: 1080 } }, 'imageResolution', '1920 × 1080'],
  [{ imageResolution: { imageWidth: 0, imageHeight: 0 } }, 'imageResolution', '-'],
  [{ decodeVideoFrame: 0 }, 'decodeVideoFrame', '0'],
  [{}, 'decodeVideoFrame', '-'],
  [{ videoFrame: 0 }, 'videoFrame', '-'],
] as const)('the decoding state %j has the %s %s', ([state, field, text]) => {
  expect(showDecodeField(state as unknown as IpcDecodeState, field, toId)).toBe(text);
});

test.for([
  [{ transportProtocol: 2 }, 'transportProtocol', 'UDP'],
  [{ streamType: 1 }, 'streamType', 'ipc-main-stream'],
  [{ port: 0 }, 'port', '-'],
  [{ firm: 2 }, 'firm', 'ipc-firm-other'],
  [{ firm: 3 }, 'firm', '-'],
] as const)('the stream %j has the %s %s', ([state, field, text]) => {
  expect(showFetchField(state as unknown as IpcFetchState, field, toId, description)).toBe(text);
});
