import { showChildPage } from '../childPage/showChildPage';

/** The page of the calibration application. */
void showChildPage({ titleId: 'common-nav-fix' });
