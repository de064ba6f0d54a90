import { openAddresses } from '@/detail/detail';

openAddresses();
