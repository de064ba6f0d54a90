/** The list of what customers have paid ahead. */
import { listScript } from '@/cards/list-script';
import { paymentCards } from '@/finance/payment-cards';

listScript({ cards: paymentCards(['主题', '添加人']) });
