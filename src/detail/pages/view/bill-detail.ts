import { openDetail } from '@/detail/detail';

openDetail();
