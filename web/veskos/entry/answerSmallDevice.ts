import type { MainPageQuestion, MainPageRequest, ShellMessage } from '../../../core/back/bridgeProtocol';
import { getGlobalTheme } from '../../kit/theme/tokens';
import { getCachedDeviceToken } from '../device/core/accessToken';
import { refreshSmallDevicePcBindings } from '../device/project/smallDevices';
import { ConfigManage } from '../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../foundation/config/runtimeGroups';
import { SOURCE_ID } from '../foundation/config/sourceId';
import { deviceDirectory } from '../foundation/instances/currentDevice';
import { pageStorage } from '../foundation/storage/pageStorage';

const QUESTION: (typeof ShellMessage)['mainPageQuestion'] = 'orlanmini-main-question';
const PC_UUID_KEY = 'pc-uuid';

const ANSWERS: Record<`${MainPageQuestion}`, (payload: MainPageRequest['payload']) => unknown> = {
  'get-pc-uuid': () => pageStorage.getItem(PC_UUID_KEY) ?? '',
  'set-pc-uuid': ({ uuid = '' }) => {
    pageStorage.setItem(PC_UUID_KEY, uuid);
    ConfigManage.getInstance().setPCUUID(uuid);
    void refreshSmallDevicePcBindings();
  },
  async 'get-local-token-by-sn'({ sn = '', refused }) {
    if (refused) deviceDirectory.dropRefusedToken(refused);
    return getCachedDeviceToken(sn) ?? (await deviceDirectory.getDeviceToken(sn));
  },
  'get-source-id': () => SOURCE_ID,
  'get-appearance'() {
    const runtime = ConfigManage.getCfg()?.runtime;
    return {
      theme: getGlobalTheme(),
      locale: ConfigManage.getInstance().getInitLang(),
      ...(isRuntimeIn(CONSOLE_RUNTIMES, runtime) && { runtime }),
    };
  },
};

/** Answers what the small-device page asks of this page, which holds the identity of the computer and the tokens. */
export function answerSmallDevice(): void {
  const bridge = window.desktopBridge;
  ConfigManage.getInstance().setPCUUID(pageStorage.getItem(PC_UUID_KEY) ?? '');
  bridge?.msg(QUESTION, async (content) => {
    const { requestId, action, payload } = content as MainPageRequest;
    try {
      void bridge.orlanminiMainIpcResponse({ requestId, result: await ANSWERS[action](payload) });
    } catch (error) {
      void bridge.orlanminiMainIpcResponse({ requestId, error: String(error) });
    }
  });
}
