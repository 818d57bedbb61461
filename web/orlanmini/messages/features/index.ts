import deviceInfo from './deviceInfo.json';
import groupEditor from './groupEditor.json';
import maintenance from './maintenance.json';
import page from './page.json';
import sourceList from './sourceList.json';
import switcher from './switcher.json';
import tbar from './tbar.json';

/** What the tabs and the frame around them say beyond the page's tables. By id, in the order of their columns. */
export const FEATURE_TEXTS = { deviceInfo, groupEditor, switcher, tbar, maintenance, page, sourceList };
