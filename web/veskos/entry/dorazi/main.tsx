import { showChildPage } from '../childPage/showChildPage';
import { followConsole } from './followConsole';
import { SmartScreen } from './SmartScreen';

/** The page of the smart screen. It shows what the operator has set up for it, and cannot be worked. */
void showChildPage({ titleId: 'dorazi-control', hasBar: false, start: followConsole, Content: SmartScreen });
