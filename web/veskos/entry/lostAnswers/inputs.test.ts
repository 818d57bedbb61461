import { vi } from 'vitest';
import { INPUT_ACTS, INPUT_VIEWS } from '../../../../tests/support/lostAnswers/inputActs';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(INPUT_ACTS, { views: INPUT_VIEWS });
