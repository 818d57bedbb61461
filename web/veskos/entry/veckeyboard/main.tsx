import { showChildPage } from '../childPage/showChildPage';

/** The page of the keyboard view, which shows the desk on a screen of its own. */
void showChildPage({ titleId: 'virtual-console' });
