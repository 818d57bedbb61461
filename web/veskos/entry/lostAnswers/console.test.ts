import { vi } from 'vitest';
import { CONSOLE_ACTS, CONSOLE_VIEWS } from '../../../../tests/support/lostAnswers/consoleActs';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(CONSOLE_ACTS, { views: CONSOLE_VIEWS });
