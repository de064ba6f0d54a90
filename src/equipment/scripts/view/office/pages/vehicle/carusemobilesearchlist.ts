/*
 * Sets up the vehicle list whose selectCarBack command answers the opening form.
 */
import { listScript } from '@/cards/list-script';
import { vehicleChoice } from '@/equipment/vehicle-cards';

listScript(vehicleChoice);
