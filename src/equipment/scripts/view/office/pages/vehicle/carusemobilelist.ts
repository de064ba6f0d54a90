/*
 * Sets up a list with the vehicle cards and no further commands.
 */
import { listScript } from '@/cards/list-script';
import { vehicleCards } from '@/equipment/vehicle-cards';

listScript({ cards: vehicleCards });
