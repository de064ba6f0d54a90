/*
 * Opens the plan form of the kind `longer`.
 */
import { openPlanForm } from '@/schedule/open-plan-form';

openPlanForm('longer');
