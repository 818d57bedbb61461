// What a test reaches as `requestLayer` in a page. It is bundled for the browser, and sets itself up as the page does.
import { ConfigManage, cfg, withPageServerAddresses } from '../../web/veskos/foundation/config/runtimeConfig';

export { request } from '../../web/veskos/api/client/httpClients';
export { send } from '../../web/veskos/api/client/send';

ConfigManage.getInstance().setConfig(withPageServerAddresses(cfg));
