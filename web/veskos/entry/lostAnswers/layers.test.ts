import { vi } from 'vitest';
import { LAYER_ACTS, LAYER_MOMENTS, LAYER_VIEWS } from '../../../../tests/support/lostAnswers/layerActs';
import { testLostAnswers } from '../../../../tests/support/lostAnswers/loseAnswers';

vi.mock('../../foundation/logging/logger');
vi.mock('../../api/changes/askOperator', () => ({ askOperator: async () => true }));

testLostAnswers(LAYER_ACTS, { views: LAYER_VIEWS, moments: LAYER_MOMENTS });
