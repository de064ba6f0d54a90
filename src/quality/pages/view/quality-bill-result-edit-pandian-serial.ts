import { openSerials } from '@/quality/open-serials';
import { SurplusPage } from '@/quality/surplus-page';

openSerials(() => new SurplusPage());
